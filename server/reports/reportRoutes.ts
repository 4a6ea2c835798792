import type { FastifyInstance } from 'fastify';
import { isRecord } from '#core/maths/canonicalJson';
import { Fields } from '../http/Fields';
import { badRequest, tooMany } from '../http/Refusal';
import { household, Limiter } from '../Limiter';
import type { Services } from '../services';
import { dayMs } from '../utcDay';

const eventsAtOnce = 20;
const longest = { sid: 64, name: 64, props: 500, message: 300, stack: 2000, url: 200, release: 64 };

const largestReport = 16 * 1024; // bytes
const reportsADay = 20_000; // events and errors of a household, or one could fill the disk

const eventsADay = 1_000_000; // of all together: one home with IPv6 is 256 households and more

/** What pages tell about themselves. They are answered before any of it is written. */
export function reportRoutes(app: FastifyInstance, { presence, reports, sessions, world }: Services): void {
  const allowed = new Limiter(reportsADay, dayMs, world);
  const allowedToAll = new Limiter(eventsADay, dayMs, world);
  const options = { bodyLimit: largestReport };

  app.post('/api/events', options, async (request, reply) => {
    const fields = new Fields(request.body);
    const sid = fields.text('sid', longest.sid);
    const events = fields.list('events', eventsAtOnce).map((event) => {
      const member = new Fields(event);
      const props = member.has('props') ? member.json('props', longest.props) : '{}';
      return { name: member.text('name', longest.name), props };
    });
    if (!allowed.take(household(request.ip), events.length) || !allowedToAll.take('', events.length))
      throw tooMany();
    const signedIn = await sessions.find(request);
    const of = { sid, accountId: signedIn?.account.id ?? null, createdAt: world.now() };
    reports.addEvents(events.map((event) => ({ ...of, ...event })));
    return reply.code(204).send();
  });

  app.post('/api/errors', options, async (request, reply) => {
    const fields = new Fields(request.body);
    const detail = {
      url: fields.text('url', longest.url),
      ...(fields.has('stack') && { stack: fields.text('stack', longest.stack) }),
      sid: fields.text('sid', longest.sid),
    };
    if (!allowed.take(household(request.ip))) throw tooMany();
    reports.addError({
      source: 'client',
      message: fields.text('message', longest.message),
      detail: JSON.stringify(detail),
      release: fields.text('release', longest.release),
      at: world.now(),
    });
    return reply.code(204).send();
  });

  // Sent as plain text, as a leaving page can: JSON would need a question to the server first.
  app.post('/api/presence', options, async (request, reply) => {
    const fields = new Fields(parse(request.body));
    const sid = fields.text('sid', longest.sid);
    if (fields.has('gone')) presence.close(sid);
    else presence.open(sid, fields.choice('state', ['match', 'menu']), fields.flag('signedIn'));
    return reply.code(204).send();
  });
}

function parse(body: unknown): unknown {
  if (isRecord(body)) return body;
  try {
    return JSON.parse(String(body));
  } catch {
    throw badRequest();
  }
}
