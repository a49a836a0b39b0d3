export class ApiError extends Error {
  /** Set when a timed-out trade may still get its answer: settles with that answer. */
  late?: Promise<unknown>;

  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details?: unknown,
    readonly retryAfterMs?: number,
  ) {
    super(message);
  }
}

/** The server knows the thing asked for no longer; a 404 without its code is a path gone wrong. */
export const isGone = (error: unknown): boolean =>
  error instanceof ApiError && error.status === 404 && error.code === 'NOT_FOUND';
