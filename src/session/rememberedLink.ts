/*
 * Keeps at most one replayable route in module memory: a newer link replaces it, and taking it
 * empties the slot, giving null once the route is over 30 minutes old.
 */
import { replayableRoute } from './linkRules';

export const REMEMBER_LINK_MS = 1_800_000;

let remembered: { route: string; at: number } | null = null;

export function rememberLink(link: string, time: number = Date.now()): boolean {
  const route = replayableRoute(link);
  if (route === null) return false;
  remembered = { route, at: time };
  return true;
}

export function takeRememberedLink(time: number = Date.now()): string | null {
  const taken = remembered;
  remembered = null;
  return taken && time - taken.at <= REMEMBER_LINK_MS ? taken.route : null;
}
