/** A request that is refused, with one sentence for the player. Thrown anywhere in a route. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string, // for the client
    message: string,
    readonly nextAt?: number, // when it may be tried again
  ) {
    super(message);
  }
}

export const tooMany = (): Refusal => new Refusal(429, 'rate-limited', 'Too many tries. Wait a moment.');

/** Whoever reads it may have tried only once. */
export const manySignIns = (): Refusal =>
  new Refusal(429, 'rate-limited', 'Many people on your network are signing in. Try again in a few seconds.');

export const badRequest = (): Refusal =>
  new Refusal(400, 'bad-request', 'Something in that request was missing or wrong.');

/** It was understood, but breaks a rule. */
export const invalid = (message: string): Refusal => new Refusal(400, 'invalid', message);

/** It can't be done as things stand now. */
export const conflict = (message: string): Refusal => new Refusal(409, 'conflict', message);
