import { createListeners } from '../../lib/listeners';
import { singleFlight } from '../../lib/singleFlight';
import { isHiddenMarketError } from '../../money/hiddenMarkets';
import type { MarketDetail } from '../../server/records/markets';
import type { FeedItem, MeAccount } from '../../server/records/people';
import type { LikeFeedbackKind } from '../../ui/useLikeFeedback';
import {
  activityItemKey,
  type FeedCounts,
  feedAuthorId,
  feedMarketIds,
  serverCounts,
} from './feedItems';
import { type PostCounts, publishPostCounts } from './postCounts';

const FRESH_MS = 30_000;
const MOST_OWN = 100;
const MOST_OF_PROFILE = 50;

export type ActivityFeedOptions = {
  pageSize?: number;
  /** How many markets are read for the entries. */
  marketLimit?: number;
  /** Reads the activity of this profile in place of the viewer's feed. */
  profileHandle?: string;
};

type Page = Promise<{ items: FeedItem[] }>;
type Counts = ReadonlyMap<string, FeedCounts>;

type Setup = {
  getMe: () => Promise<MeAccount>;
  getFeed: (userId: string, limit: number, before?: string) => Page;
  getProfileActivity: (handle: string, limit: number, before?: string) => Page;
  getMarket: (conditionId: string) => Promise<MarketDetail>;
  likePost: (userId: string, postId: string) => Promise<unknown>;
  unlikePost: (userId: string, postId: string) => Promise<unknown>;
  ensureFeedTradePost: (traderId: string, orderId: string) => Promise<{ post: { id: string } }>;
  now: () => number;
  /** Whether the person whose feed this is still is the one signed in. */
  isSignedIn: () => boolean;
};

export type ActivityFeedState = {
  viewerId: string | null;
  /** Null until a load has come to an end. */
  items: readonly FeedItem[] | null;
  failed: boolean;
  hasMore: boolean;
  paging: boolean;
  pageError: boolean;
  /** By condition id, in the order in which they first came. */
  markets: ReadonlyMap<string, MarketDetail>;
  /** Of entries that the viewer has touched since they were read. */
  counts: Counts;
  /** What the viewer's last action failed with. */
  error: string | null;
};

const nothing = { items: [], hasMore: false, markets: new Map(), counts: new Map() };

/** Posts and trades, page by page, with their markets and the viewer's likes. */
export function createActivityFeed(
  calls: Setup,
  { pageSize = 20, marketLimit, profileHandle }: ActivityFeedOptions = {},
) {
  const changed = createListeners();
  let state: ActivityFeedState = {
    ...nothing,
    viewerId: null,
    items: null,
    failed: false,
    paging: false,
    pageError: false,
    error: null,
  };
  const liking = new Set<string>();
  const likeVersions = new Map<string, number>();
  let activation: object | null = null;
  let loads = 0;
  let loading = false;
  let loadedAt: number | null = null;

  function publish(change: Partial<ActivityFeedState>): void {
    state = { ...state, ...change };
    changed.emit();
  }

  const readPage = (viewerId: string, limit: number, before?: string): Page =>
    profileHandle === undefined
      ? calls.getFeed(viewerId, limit, before)
      : calls.getProfileActivity(profileHandle, limit, before);

  /** A profile that can no longer be read shows nothing of what it showed before. */
  const afterFailure = () => (profileHandle === undefined ? null : { ...nothing, failed: true });

  const countsOf = (item: FeedItem): FeedCounts =>
    state.counts.get(activityItemKey(item)) ?? serverCounts(item);

  const setCounts = (key: string, counts: FeedCounts) =>
    publish({ counts: new Map(state.counts).set(key, counts) });

  async function readMarkets(ids: readonly string[], isCurrent: () => boolean): Promise<void> {
    await Promise.all(
      ids.map(async (id) => {
        try {
          const market = await calls.getMarket(id);
          if (isCurrent()) publish({ markets: new Map(state.markets).set(id, market) });
        } catch (error) {
          // Its entries are to go.
          if (isCurrent() && isHiddenMarketError(error)) publish({});
        }
      }),
    );
  }

  function keptCounts(versions: ReadonlyMap<string, number>): Counts {
    const isNewer = (key: string) => liking.has(key) || likeVersions.get(key) !== versions.get(key);
    return new Map([...state.counts].filter(([key]) => isNewer(key)));
  }

  async function load(isCurrent: () => boolean): Promise<void> {
    loads++;
    let viewerId: string;
    try {
      viewerId = (await calls.getMe()).userId;
    } catch {
      if (isCurrent()) publish({ failed: true, items: state.items ?? [], ...afterFailure() });
      return;
    }
    if (!isCurrent()) return;
    publish({ viewerId });

    const versions = new Map(likeVersions);
    const most = profileHandle === undefined ? MOST_OWN : MOST_OF_PROFILE;
    const size = Math.min(most, Math.max(pageSize, state.items?.length ?? 0));
    const reply = await readPage(viewerId, size).catch(() => null);
    if (!isCurrent()) return;
    if (!reply) {
      publish({ failed: true, ...afterFailure() });
      return;
    }
    const { items } = reply;
    const ids = feedMarketIds(items, marketLimit);
    publish({
      items,
      failed: false,
      hasMore: items.length >= size,
      pageError: false,
      counts: keptCounts(versions),
    });
    await readMarkets(
      ids.filter((id, at) => at < pageSize || !state.markets.has(id)),
      isCurrent,
    );
    if (!isCurrent()) return;
    const shown = new Set(ids);
    const markets = [...state.markets].filter(([id]) => shown.has(id));
    if (markets.length < state.markets.size) publish({ markets: new Map(markets) });
    loadedAt = calls.now();
  }

  async function readMore(isCurrent: () => boolean): Promise<void> {
    const { items, viewerId, hasMore, paging } = state;
    const last = items?.at(-1);
    if (!items || !last || viewerId === null || !hasMore || paging || loading) return;
    const loadsBefore = loads;
    const isWanted = () => isCurrent() && loads === loadsBefore;
    publish({ paging: true, pageError: false });
    try {
      const reply = await readPage(viewerId, pageSize, last.at);
      if (!isWanted()) return;
      const held = new Set(items.map(activityItemKey));
      const added = reply.items.filter((item) => !held.has(activityItemKey(item)));
      const all = [...items, ...added];
      publish({ items: all, hasMore: reply.items.length >= pageSize && added.length > 0 });
      const missing = feedMarketIds(all, marketLimit).filter((id) => !state.markets.has(id));
      await readMarkets(missing, isCurrent);
    } catch {
      if (isWanted()) publish({ pageError: true, ...afterFailure() });
    } finally {
      if (isCurrent()) publish({ paging: false });
    }
  }

  const idle = { refresh: async () => {}, loadMore: async () => {} };
  let work = idle;

  /** Counts that were read before this may not know of it. */
  const touch = (key: string) => likeVersions.set(key, (likeVersions.get(key) ?? 0) + 1);

  async function postIdOf(item: FeedItem): Promise<string> {
    const { postId } = countsOf(item);
    if (postId) return postId;
    const orderId = item.type === 'trade' ? item.trade.orderId : '';
    const { post } = await calls.ensureFeedTradePost(feedAuthorId(item), orderId);
    setCounts(activityItemKey(item), { ...countsOf(item), postId: post.id });
    return post.id;
  }

  return {
    subscribe: changed.add,
    state: () => state,
    countsOf,
    postIdOf,
    isActive: () => activation !== null && calls.isSignedIn(),
    fail: (error: string | null) => publish({ error }),
    refresh: () => work.refresh(),
    loadMore: () => work.loadMore(),

    /** Takes over what another screen has made of a post's counts. */
    adopt({ viewerId, ...counts }: PostCounts): void {
      if (viewerId !== state.viewerId) return;
      for (const item of state.items ?? []) {
        const key = activityItemKey(item);
        if (countsOf(item).postId !== counts.postId || liking.has(key)) continue;
        touch(key);
        setCounts(key, counts);
      }
    },

    /** Reads, unless the last load is recent, and takes in replies until the end. */
    activate(): () => void {
      const own = {};
      activation = own;
      const isCurrent = () => activation === own && calls.isSignedIn();
      const refresh = singleFlight(async () => {
        loading = true;
        await load(isCurrent);
        if (activation === own) loading = false;
      });
      work = { refresh, loadMore: () => readMore(isCurrent) };
      loading = false;
      if (state.paging) publish({ paging: false });
      const age = loadedAt === null ? Number.NaN : calls.now() - loadedAt;
      if (!(age >= 0 && age < FRESH_MS)) void refresh();
      return () => {
        if (activation !== own) return;
        activation = null;
        work = idle;
      };
    },

    async toggleLike(
      item: FeedItem,
      cue: (key: string, kind: LikeFeedbackKind) => void,
    ): Promise<void> {
      const key = activityItemKey(item);
      const { viewerId } = state;
      if (viewerId === null || activation === null || liking.has(key)) return;
      liking.add(key);
      touch(key);
      const before = countsOf(item);
      const { liked } = before;
      const likes = Math.max(0, before.likes + (liked ? -1 : 1));
      cue(key, liked ? 'unlike' : 'like');
      publish({ error: null });
      setCounts(key, { ...before, liked: !liked, likes });
      try {
        const postId = await postIdOf(item);
        if (!calls.isSignedIn()) return;
        if (activation === null) {
          // Nothing is sent from a screen that was left, so its heart must not stay lit either.
          setCounts(key, { ...before, postId });
          return;
        }
        await (liked ? calls.unlikePost : calls.likePost)(viewerId, postId);
        publishPostCounts({ viewerId, ...countsOf(item) });
      } catch {
        if (!calls.isSignedIn()) return;
        cue(key, 'rollback');
        setCounts(key, before);
        publish({ error: 'Could not update your like. Please try again.' });
      } finally {
        touch(key);
        liking.delete(key);
      }
    },
  };
}

export type ActivityFeedStore = ReturnType<typeof createActivityFeed>;
