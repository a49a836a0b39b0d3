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
