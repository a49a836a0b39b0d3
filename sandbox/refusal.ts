/** Thrown by an endpoint; the server answers with the status and `{ error: code, ...details }`. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    readonly details: Record<string, unknown> = {},
    readonly retryAfterSeconds?: number,
  ) {
    super(code);
  }
}
