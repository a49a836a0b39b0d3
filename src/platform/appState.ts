import { AppState } from 'react-native';

export type AppActivity = 'active' | 'inactive' | 'background';

// Before the first report the system gives "unknown" or nothing: the app is on its way up.
const activityOf = (state: string | null): AppActivity =>
  state === 'background' || state === 'inactive' ? state : 'active';

export const appActivity = (): AppActivity => activityOf(AppState.currentState);

export const isAppActive = (): boolean => appActivity() === 'active';

/** Calls with the new state on every change; gives the remover. */
export function onAppActive(
  listener: (active: boolean, activity: AppActivity) => void,
): () => void {
  const subscription = AppState.addEventListener('change', (state) => {
    const activity = activityOf(state);
    listener(activity === 'active', activity);
  });
  return () => subscription.remove();
}
