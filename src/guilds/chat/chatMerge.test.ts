/*
 * Checks the functions that merge newest pages, older pages, own sends and deletions into one
 * list, highest id first. Several tests start from the same held chat of 12, 11 and 10, which
 * works because the merges never change the state they are given.
 */
import {
  type GuildChatMessage,
  mergeNewest,
  mergeOlder,
  mergeSent,
  olderBeforeId,
  removeFromChat,
} from './chatMerge';

const message = (id: number, fresh?: boolean): GuildChatMessage => ({
  id,
  userId: 'ann',
  body: `message ${id}`,
  createdAt: '2026-05-01T10:00:00Z',
  author: { handle: 'ann', displayName: null, avatarUrl: null },
  ...(fresh && { fresh }),
});
const page = (ids: number[], nextBeforeId?: number | null) => ({
  messages: ids.map((id) => message(id)),
  nextBeforeId,
});
const ids = (chat: { messages: GuildChatMessage[] } | null) => chat?.messages.map(({ id }) => id);
const held = mergeNewest(null, page([12, 11, 10], 10));

test('the newest page joins the chat it reaches, and takes the place of one it doesn’t', () => {
  expect(mergeNewest(held, page([12, 11, 10], 10))).toBe(held);
  // The page reaches from 14 down to 11, so the missing 12 counts as deleted, while 10 lies below
  // it and stays. The cursor is the lower of 10 and 11.
  const joined = mergeNewest(held, page([14, 13, 11], 11));
  expect([ids(joined), joined.cursor]).toEqual([[14, 13, 11, 10], 10]);
  // The page ends at 20, above 12, the highest id known from a page. So 12 to 10 are dropped, the
  // fresh 13 is kept, and the cursor starts anew at 20.
  const afterGap = mergeNewest(mergeSent(held, message(13)), page([22, 21, 20], 20));
  expect([ids(afterGap), afterGap.cursor]).toEqual([[22, 21, 20, 13], 20]);
});

test('an own message stays until a page brings it', () => {
  const sent = mergeSent(held, message(13));
  const kept = mergeNewest(sent, page([12, 11, 10], 10));
  expect(kept.messages[0]).toMatchObject({ id: 13, fresh: true });
  expect(mergeNewest(kept, page([13, 12, 11, 10], 10)).messages[0]?.fresh).toBeUndefined();
});

test('a deleted message never comes back', () => {
  const without = removeFromChat(held, 11);
  const deleted = new Set([11]);
  expect(ids(mergeNewest(without, page([12, 11, 10], 10), deleted))).toEqual([12, 10]);
  expect(ids(mergeOlder(held, page([9, 8], 8), new Set([9])))).toEqual([12, 11, 10, 8]);
});

test.each([
  ['a cursor', page([12, 10], 10), 10],
  ['the oldest page', page([12], null), null],
  ['a server without cursors', page([12, 10]), 10],
  ['an empty chat there', page([]), null],
])('knows where older messages begin: %s', (_, newest, beforeId) => {
  expect(olderBeforeId(mergeNewest(null, newest))).toBe(beforeId);
});

test('an empty older page ends a chat without cursors', () => {
  const open = mergeNewest(null, page([12, 10]));
  expect(olderBeforeId(mergeOlder(open, page([])))).toBeNull();
});
