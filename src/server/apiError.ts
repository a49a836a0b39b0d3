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
