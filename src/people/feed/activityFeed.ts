import { lengthSent } from '../../lib/reader';
import { marketRecord } from '../../markets/marketRecord';
import { getFeed, getProfileActivity } from '../../server/endpoints/accounts';
import type { FeedItem } from '../../server/records/people';
import { createPages } from '../../ui/reading';
import { readViewerId } from '../ownAccount';
import { activityItemKey, marketIds } from './feedItems';

export type ActivityFeedOptions = {
  pageSize?: number;
  /** How many markets are read for the entries. */
  marketLimit?: number;
  /** Reads the activity of this profile in place of the viewer's feed. */
  profileHandle?: string;
};

type Page = {
  viewerId: string;
  items: readonly FeedItem[];
  isFull: boolean;
};

/** How much the server gives at once. */
const MOST_OF_FEED = 100;
const MOST_OF_PROFILE = 50;

/** The entries of all pages, each once. */
export const entriesOf = (pages: readonly Page[]): readonly FeedItem[] => [
  ...new Map(
    pages.flatMap(({ items }) => items.map((item) => [activityItemKey(item), item])),
  ).values(),
];

/** Where the next page begins, unless the last one was the end or brought nothing new. */
export function nextBefore(last: Page, all: readonly Page[]): string | null {
  const hasNews = entriesOf(all).length > entriesOf(all.slice(0, -1)).length;
  return last.isFull && hasNews ? (last.items.findLast(({ at }) => at)?.at ?? null) : null;
}

const accountFailures = new WeakSet<Error>();

/** Without the account, the feed counts as read and empty. */
export const isOfAccount = (error: unknown) => error instanceof Error && accountFailures.has(error);

async function readViewer(signal: AbortSignal): Promise<string> {
  try {
    return await readViewerId(signal);
  } catch (error) {
    if (error instanceof Error) accountFailures.add(error);
    throw error;
  }
}

export const activityPages = createPages(
  'activity',
  async (
    { pageSize = 20, marketLimit, profileHandle }: ActivityFeedOptions,
    before,
    signal,
    pages: readonly Page[],
  ): Promise<Page> => {
    const viewer = readViewer(signal);
    const held = entriesOf(pages);
    const most = profileHandle === undefined ? MOST_OF_FEED : MOST_OF_PROFILE;
    const size = Math.min(most, Math.max(pageSize, held.length));
    const [viewerId, { items }] = await Promise.all([
      viewer,
      profileHandle === undefined
        ? viewer.then((id) => getFeed(id, size, before))
        : getProfileActivity(profileHandle, size, before),
    ]);
    if (before === null) {
      // Those further down are read once, by whoever shows them.
      const ids = marketIds(items, Math.min(pageSize, marketLimit ?? pageSize));
      for (const id of ids) marketRecord.readAhead(id);
    }
    return { viewerId, items, isFull: lengthSent(items) >= size };
  },
  { freshMs: 30_000, ofMoney: true, fromStart: true, next: nextBefore },
);
