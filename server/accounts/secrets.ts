import { createHash } from 'node:crypto';
import type { World } from '../World';

/** For sessions and links in mails. Only its hash is kept, so that nobody who reads the database can use one. */
export const newToken = (world: World): string => world.randomBytes(32).toString('base64url');

export const hashToken = (token: string): string => createHash('sha256').update(token).digest('hex');

/** Of accounts, sessions and matches. */
export const newId = (world: World): string => world.randomBytes(10).toString('hex');
