export const LIVE_ID_CAP = 80;

/** What one screen may follow: each id once, in lower case, the first ones first. */
export const boundedLiveConditionIds = (ids: readonly string[]): string[] =>
  [...new Set(ids.map((id) => id.toLowerCase()))].slice(0, LIVE_ID_CAP);
