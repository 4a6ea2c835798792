import { parseRubber } from '#core/match/matchRules';
import { activeBan, untilDay } from '../accounts/bans';
import { playerSummary } from '../accounts/playerSummary';
import { emailStanding } from '../accounts/readUser';
import { sendsMail } from '../mail/sendsMail';
import type { Services } from '../services';
import type { Identified } from './onlineServices';

/** The account behind a sign-in token, unless it may not play online. */
export async function identifyPlayer(services: Services, token: string): Promise<Identified> {
  const { sessions, database, settings, world } = services;
  const signedIn = await sessions.ofToken(token);
  if (!signedIn) return refuse('auth', 'You are signed out. Sign in again to play online.');
  const { account, sessionId } = signedIn;
  const ban = await activeBan(database.db, account.id, world.now());
  if (ban) return refuse('auth', `You can't play online${untilDay(ban.endsAt)}. Reason: ${ban.reason}`);
  if (emailStanding(account, sendsMail(settings)).emailLocked) {
    return refuse('email-locked', 'Confirm your email to play online.');
  }
  const player = { ...playerSummary(account), rubber: parseRubber(account.rubber) ?? 'inverted' };
  return { player, sessionId };
}

export async function isSignedIn({ database }: Services, sessionId: string): Promise<boolean> {
  const session = database.db.selectFrom('sessions').where('id', '=', sessionId).select('id');
  return (await session.executeTakeFirst()) !== undefined;
}

const refuse = (code: string, message: string): Identified => ({ refused: { code, message } });
