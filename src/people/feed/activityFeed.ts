import { tradedMarket } from '../../markets/tradedMarket';
import { getFeed, getProfileActivity } from '../../server/endpoints/accounts';
import type { FeedItem } from '../../server/records/people';
import { createPages } from '../../ui/reading';
import { readViewerId } from '../ownAccount';
import { activityItemKey, feedMarketIds } from './feedItems';

export type ActivityFeedOptions = {
  pageSize?: number;
  /** How many markets are read for the entries. */
  marketLimit?: number;
  /** Reads the activity of this profile in place of the viewer's feed. */
  profileHandle?: string;
};

type Page = { viewerId: string; items: FeedItem[]; isFull: boolean };

/** The entries of all pages, each once. */
export const entriesOf = (pages: readonly Page[]): readonly FeedItem[] => [
  ...new Map(
    pages.flatMap(({ items }) => items.map((item) => [activityItemKey(item), item])),
  ).values(),
];

/** Where the next page begins, unless the last one was the end or brought nothing new. */
export function nextBefore(last: Page, all: readonly Page[]): string | null {
  const hasNews = entriesOf(all).length > entriesOf(all.slice(0, -1)).length;
  return last.isFull && hasNews ? (last.items.at(-1)?.at ?? null) : null;
}

export const activityPages = createPages(
  'activity',
  async (
    { pageSize = 20, marketLimit, profileHandle }: ActivityFeedOptions,
    before,
  ): Promise<Page> => {
    const viewerId = await readViewerId();
    const { items } =
      profileHandle === undefined
        ? await getFeed(viewerId, pageSize, before)
        : await getProfileActivity(profileHandle, pageSize, before);
    if (before === null) {
      // Those further down are read once, by whoever shows them.
      for (const id of feedMarketIds(items, marketLimit)) tradedMarket.read(id).catch(() => {});
    }
    return { viewerId, items, isFull: items.length >= pageSize };
  },
  { freshMs: 30_000, next: nextBefore },
);
