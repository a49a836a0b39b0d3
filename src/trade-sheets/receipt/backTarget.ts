/*
 * Picks the link that leads away from a finished trade, by looking at the route just beneath it in
 * the stack.
 */
import type { Href } from 'expo-router';

type Routes = readonly { name: string; params?: object }[];

/** Where the trade began, or else its market. */
export function backTarget(routes: Routes, marketId: string | null): Href | null {
  // If the trade is missing or comes first, the lookup one below it falls outside the array, and
  // the market link decides.
  const trade = routes.findLastIndex(({ name }) => name === 'trade');
  const { name, params } = routes[trade - 1] ?? {};
  const isText = (entry: [string, unknown]): entry is [string, string] =>
    typeof entry[1] === 'string';
  const given: Record<string, string> = Object.fromEntries(
    Object.entries(params ?? {}).filter(isText),
  );
  // A market route without a text `id` can't be linked to, so it falls through as well.
  if (name === 'market/[id]' && given.id !== undefined)
    return { pathname: '/market/[id]', params: { ...given, id: given.id } };
  if (name === 'up-or-down') return { pathname: '/up-or-down', params: given };
  return marketId ? { pathname: '/market/[id]', params: { id: marketId } } : null;
}
