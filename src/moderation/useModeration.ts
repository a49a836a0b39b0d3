/*
 * Connects components to a moderation controller held in React context and redraws them through
 * `useSyncExternalStore`; without a controller they read a fixed `NO_MODERATION` state.
 */
import { createContext, useContext, useSyncExternalStore } from 'react';
import { type ModerationController, type ModerationState, NO_MODERATION } from './controller';

/** The controller of whoever is signed in. */
export const ModerationContext = createContext<ModerationController | null>(null);

const nothing = { getState: () => NO_MODERATION, subscribe: () => () => {} };

/** Draws again only when what `select` takes changes. */
export function useModerationState<T>(
  controller: ModerationController | null,
  select: (state: ModerationState) => T,
): T {
  const { subscribe, getState } = controller ?? nothing;
  const get = () => select(getState());
  // `select` must give an identical value for an unchanged state: a new object on each call would
  // make React render without end.
  return useSyncExternalStore(subscribe, get, get);
}

const whole = (state: ModerationState) => state;

export function useModeration() {
  const controller = useContext(ModerationContext);
  return { controller, state: useModerationState(controller, whole) };
}
