const unreachable = 'Could not reach the server. Check your connection.';
const unknownFault = 'Something went wrong.';

/** What every call to the server raises when it fails. The message is for the player. */
export class ApiError extends Error {
  override readonly name = 'ApiError';
  readonly code: string; // the server's word; `network` when it wasn't reached, `error` when it gave none
  readonly status: number; // of HTTP; 0 for `network`
  readonly nextAt?: number; // when a limited action is allowed again, ms since the epoch

  constructor(code: string, message: string, status: number, nextAt?: number) {
    super(message);
    this.code = code;
    this.status = status;
    if (nextAt !== undefined) this.nextAt = nextAt;
  }

  static network(): ApiError {
    return new ApiError('network', unreachable, 0);
  }

  static fromReply(reply: Readonly<Record<string, unknown>>, status: number): ApiError {
    const { error, message, nextAt } = reply;
    return new ApiError(
      typeof error === 'string' && error !== '' ? error : 'error',
      typeof message === 'string' && message !== '' ? message : unknownFault,
      status,
      typeof nextAt === 'number' ? nextAt : undefined,
    );
  }
}
