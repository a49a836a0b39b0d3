export type PushErrorCode =
  | 'push_stale'
  | 'push_timeout'
  | 'push_network'
  | 'push_protocol'
  | 'push_storage'
  | 'storage_uncertain'
  | 'push_unsupported'
  | 'push_auth'
  | 'push_conflict'
  | 'push_unavailable'
  | 'push_size'
  | 'push_capacity';

export class PushError extends Error {
  constructor(
    readonly code: PushErrorCode,
    /** What the push service answered, where it refused. */
    readonly status?: number,
  ) {
    super(code);
    this.name = 'PushError';
  }
}

export function fail(code: PushErrorCode, status?: number): never {
  throw new PushError(code, status);
}

export function asPushError(error: unknown, code: PushErrorCode): PushError {
  return error instanceof PushError ? error : new PushError(code);
}
