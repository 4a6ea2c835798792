/** A feature of the phone that isn't there, or didn't work. The message is for the player. */
export class PlatformError extends Error {
  override readonly name = 'PlatformError';
  readonly code: string;

  constructor(code: string, message: string) {
    super(message);
    this.code = code;
  }
}

/** The player closed the sign-in sheet. That is no error to show. */
export class SignInCancelled extends Error {
  override readonly name = 'SignInCancelled';

  constructor() {
    super('Sign-in cancelled.');
  }
}
