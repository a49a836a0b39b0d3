/*
 * Checks what is left of replies about people, boards, notifications and feeds when servers leave
 * fields out or use other words. Each row reads `sent` and compares just the fields named in
 * `expected`, though arrays must agree in length, which shows that unreadable rows were dropped.
 */
import type { Reader } from '../../lib/reader';
import {
  readFeed,
  readFollowStats,
  readLeaderboard,
  readNotifications,
  readOwnProfile,
} from './people';

const trade = { orderId: 'o', userId: 'u', venueMarketId: '0x1' };
/**
 * What a trade with no more than its three ids is filled with: a missing side reads as a sale, and
 * an unknown cost as null, not 0.
 */
const unread = { side: 'sell', outcome: '', filledSizeAtomic: '', costAtomic: null, at: '' };
/**
 * Null figures don't cost the row its place; a `rank` sent as the text '2' does.
 */
const entry = { userId: 'u', rank: 1, totalPnlUsd: 5, winRatePct: null, marketsTraded: null };

/** What servers leave out or say in words of their own, and what is left of it. */
test.each<[string, Reader<unknown>, unknown, unknown]>([
  ['a profile that doesn’t say whose it is', readOwnProfile, { handle: null }, { handle: null }],
  ['one count of three', readFollowStats, { following: 3 }, { following: 3, profitable: null }],
  [
    'a notification without a type',
    readNotifications,
    { notifications: [{ title: 'New' }, null] },
    { notifications: [{ title: 'New', type: '', createdAt: '' }] },
  ],
  [
    'a trade that tells little, among rows that tell nothing',
    readFeed,
    { items: [{ type: 'trade', trade, post: null }, { type: 'poll' }, null] },
    { items: [{ type: 'trade', trade: { ...trade, ...unread }, post: undefined }] },
  ],
  [
    'a trade in other words',
    readFeed,
    { items: [{ type: 'trade', at: 5, trade: { ...trade, side: 'SELL', costAtomic: 42, at: 5 } }] },
    { items: [{ at: '', trade: { side: 'sell', costAtomic: null, at: '' } }] },
  ],
  [
    'a post about such a trade',
    readFeed,
    { items: [{ type: 'post', post: { id: 'p', userId: 'u', tradeRef: { side: 'short' } } }] },
    { items: [{ post: { tradeRef: { side: 'sell', outcome: '' } } }] },
  ],
  [
    'a post with an empty trade',
    readFeed,
    { items: [{ type: 'post', post: { id: 'p', userId: 'u', tradeRef: { side: '' } } }] },
    { items: [{ post: { tradeRef: undefined } }] },
  ],
  [
    'a board with a place that is none',
    readLeaderboard,
    { entries: [entry, { ...entry, rank: '2' }] },
    { entries: [entry] },
  ],
])('%s', (_, read, sent, expected) => {
  expect(read(sent)).toMatchObject(Object(expected));
});
