import { haptics } from '../platform/haptics';

type Handler<Args extends unknown[]> = (...args: Args) => unknown;

/** A press handler that plays a tap first. Without a handler there is none, so the control stays inert. */
export function withHaptic<Args extends unknown[]>(handler: Handler<Args>): (...args: Args) => void;
export function withHaptic<Args extends unknown[]>(
  handler: Handler<Args> | null | undefined,
): ((...args: Args) => void) | undefined;
export function withHaptic<Args extends unknown[]>(handler: Handler<Args> | null | undefined) {
  if (!handler) return undefined;
  return (...args: Args) => {
    haptics.tap();
    handler(...args);
  };
}
