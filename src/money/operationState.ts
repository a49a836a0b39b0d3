import { isRecord } from '../lib/record';

const OPERATION_STATES = ['created', 'submitting', 'pending', 'uncertain', 'terminal'] as const;
export type OperationState = (typeof OPERATION_STATES)[number];

/** The state and the terminal flag of a server row say the same. */
export function isOperationState({
  state,
  terminal,
}: {
  state?: unknown;
  terminal?: unknown;
}): boolean {
  return OPERATION_STATES.some((known) => known === state) && terminal === (state === 'terminal');
}

/** The server sends nothing while an earlier claim, order or withdrawal of the user is open. */
export const isOperationPending = (error: unknown): boolean =>
  isRecord(error) && error.status === 409 && error.code === 'AGG_OPERATION_PENDING';
