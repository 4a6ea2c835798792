import { hash, verify } from '@node-rs/argon2';
import { Refusal } from '../http/Refusal';
import { Limiter } from '../Limiter';
import { own } from '../limits';
import type { World } from '../World';
import type { SignedIn } from './Sessions';

const atOnce = 2; // each takes one of the threads that also read files

/** Hashes and checks passwords, slowly on purpose, and no slower for a player who doesn't exist. */
export class Passwords {
  private running = 0;
  private readonly waiting: (() => void)[] = [];
  private readonly nobody: Promise<string>; // what a name without an account is checked against
  private readonly triesAgain: Limiter;

  constructor(
    private readonly cost: { memoryCost: number; timeCost: number },
    world: World,
  ) {
    this.triesAgain = new Limiter(...own.triesOfSession, world);
    this.nobody = this.hash('nobody has this password');
  }

  hash(password: string): Promise<string> {
    return this.inTurn(() => hash(password.normalize('NFC'), { ...this.cost, parallelism: 1 }));
  }

  /** `stored` is null for an account that doesn't exist or has no password. */
  async isRight(password: string, stored: string | null): Promise<boolean> {
    const known = stored ?? (await this.nobody);
    const isSame = await this.inTurn(() => verify(known, password.normalize('NFC')));
    return isSame && stored !== null;
  }

  /** For a signed-in player who has to show the password again. */
  async requireOwn({ account, sessionId }: SignedIn, password: string): Promise<void> {
    if (!this.triesAgain.take(sessionId)) {
      throw new Refusal(429, 'rate-limited', 'Too many tries. Wait a while, or sign in again.');
    }
    if (!(await this.isRight(password, account.passwordHash))) throw wrongPassword();
  }

  private async inTurn<T>(work: () => Promise<T>): Promise<T> {
    if (this.running >= atOnce) await new Promise<void>((resolve) => this.waiting.push(resolve));
    else this.running += 1;
    try {
      return await work();
    } finally {
      const next = this.waiting.shift();
      if (next) next();
      else this.running -= 1;
    }
  }
}

export const wrongPassword = (): Refusal => new Refusal(403, 'wrong-password', 'That is not your password.');
