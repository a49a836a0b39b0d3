import { createListeners } from './listeners';

export type State<T> = ReturnType<typeof createState<T>>;

/** A record that changes as a whole, for screens to subscribe to. */
export function createState<T>(initial: T) {
  const changed = createListeners();
  let state = initial;
  return {
    get: () => state,
    subscribe: changed.add,
    set(patch: Partial<T>) {
      state = { ...state, ...patch };
      changed.emit();
    },
  };
}
