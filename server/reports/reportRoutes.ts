import type { FastifyInstance } from 'fastify';
import { isRecord } from '#core/maths/canonicalJson';
import { reportLimits } from '#wire/reportLimits';
import { HouseholdLimiter } from '../HouseholdLimiter';
import { Fields } from '../http/Fields';
import { badRequest } from '../http/Refusal';
import { shared } from '../limits';
import type { Services } from '../services';

const largestReport = 32 * 1024; // bytes

/** What pages tell about themselves. They are answered before any of it is written. */
export function reportRoutes(app: FastifyInstance, services: Services): void {
  const { disk, presence, reports, sessions, world } = services;
  const mayOpen = new HouseholdLimiter(...shared.pages, world);
  const mayFail = new HouseholdLimiter(...shared.errors, world);
  const options = { bodyLimit: largestReport };

  app.post('/api/events', options, async (request, reply) => {
    const fields = new Fields(request.body);
    const sid = fields.text('sid', reportLimits.sid);
    const events = fields.list('events', reportLimits.events).flatMap(readEvent);
    const size = 0.15 * events.length + Buffer.byteLength(JSON.stringify(events)) / 1000;
    const kb = Math.max(size, 0.5 * events.length); // small ones too: a day's million is for all
    if (disk.take(request.ip, 'event', kb)) {
      const signedIn = await sessions.find(request);
      const of = { sid, accountId: signedIn?.account.id ?? null, createdAt: world.now() };
      reports.addEvents(events.map((event) => ({ ...of, ...event })));
    }
    return reply.code(204).send();
  });

  app.post('/api/errors', options, async (request, reply) => {
    const fields = new Fields(request.body);
    const detail = {
      url: fields.text('url', reportLimits.url),
      ...(fields.has('stack') && { stack: fields.text('stack', reportLimits.stack) }),
      sid: fields.text('sid', reportLimits.sid),
    };
    const message = fields.text('message', reportLimits.message);
    const release = fields.text('release', reportLimits.release);
    if (!mayFail.take(request.ip)) return reply.code(204).send();
    reports.addError({
      source: 'client',
      from: request.ip,
      message,
      detail: JSON.stringify(detail),
      release,
      at: world.now(),
    });
    return reply.code(204).send();
  });

  // Sent as plain text, as a leaving page can: JSON would need a question to the server first.
  app.post('/api/presence', options, async (request, reply) => {
    const fields = new Fields(parse(request.body));
    const sid = fields.text('sid', reportLimits.sid);
    if (fields.has('gone')) {
      presence.close(sid);
    } else {
      const state = fields.choice('state', ['match', 'menu']);
      const signedIn = fields.flag('signedIn');
      if (presence.has(sid) || mayOpen.take(request.ip)) presence.open(sid, state, signedIn);
    }
    return reply.code(204).send();
  });
}

/** Nothing for one that doesn't fit: those that came with it still count. */
function readEvent(event: unknown): { name: string; props: string }[] {
  try {
    const fields = new Fields(event);
    const props = fields.has('props') ? fields.json('props', reportLimits.eventProps) : '{}';
    return [{ name: fields.text('name', reportLimits.eventName), props }];
  } catch {
    return [];
  }
}

function parse(body: unknown): unknown {
  if (isRecord(body)) return body;
  try {
    return JSON.parse(String(body));
  } catch {
    throw badRequest();
  }
}
