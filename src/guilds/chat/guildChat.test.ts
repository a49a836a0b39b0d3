/*
 * Runs a chat from createGuildChat against mocked server calls and checks its state after loading,
 * sending, failing and deleting. Each test opens its own chat, and bodies shows the list as
 * chatRows would give it to the viewer. Where the order of answers matters, a test holds a promise
 * back and resolves it itself, so that another read can come in between.
 */
import { ApiError } from '../../server/apiError';
import type { GuildChatPage } from '../../server/records/guilds';
import { chatRows } from './chatRows';
import { createGuildChat } from './guildChat';

const message = (id: number, userId = 'ben') => ({
  id,
  userId,
  body: `message ${id}`,
  createdAt: '2026-05-01T10:00:00Z',
  author: {},
});
/**
 * Ids run down from newest to oldest with both included: page(139, 120) holds 20 messages, and its
 * cursor is 120 unless another is given.
 */
const page = (newest: number, oldest: number, nextBeforeId: number | null = oldest) => ({
  messages: Array.from({ length: newest - oldest + 1 }, (_, at) => message(newest - at)),
  nextBeforeId,
});

function open() {
  const getGuildMessages = jest.fn<Promise<GuildChatPage>, [string, (number | null)?]>();
  const sendGuildMessage = jest.fn();
  const deleteGuildMessage = jest.fn(async () => {});
  const onGone = jest.fn();
  const chat = createGuildChat({
    guildId: 'g',
    calls: { getGuildMessages, sendGuildMessage, deleteGuildMessage },
    // The viewer is ann, while message writes as ben by default, so an own message has to name
    // ann.
    viewerId: async () => 'ann',
    readNewest: jest.fn(),
    now: Date.now,
  });
  chat.onGone(onGone);
  // A message still on its way ends in an ellipsis, so one comparison covers both the order and
  // the state of the rows.
  const bodies = () =>
    chatRows(chat.get().held, chat.get().pending, 'ann').map((row) =>
      'pending' in row ? `${row.pending.body}…` : row.message.body,
    );
  return { chat, getGuildMessages, sendGuildMessage, deleteGuildMessage, onGone, bodies };
}

test('an older page that comes late never leaves a hole in the talk', async () => {
  const { chat, getGuildMessages } = open();
  chat.take(page(139, 120));
  // Replaced as soon as the promise below is made, since its function runs at once.
  let answerOlder = (_: GuildChatPage) => {};
  getGuildMessages.mockReturnValueOnce(
    new Promise((resolve) => {
      answerOlder = resolve;
    }),
  );
  const loading = chat.loadOlder();
  // This page ends at 280, far above 139, so it replaces the held messages while the request for
  // those before 120 is still open.
  chat.take(page(299, 280));
  // Has to be queued before the late answer is let go, because the chat then asks again, this time
  // from 280.
  getGuildMessages.mockResolvedValueOnce(page(279, 260));
  answerOlder(page(119, 100));
  await loading;
  expect(getGuildMessages).toHaveBeenLastCalledWith('g', 280);
  const ids = chat.get().held?.messages.map(({ id }) => id) ?? [];
  // 299 to 280 and 279 to 260 make 40 messages without a gap; nothing of 119 to 100 was added.
  expect([ids.length, ids[0], ids.at(-1)]).toEqual([40, 299, 260]);
});

test.each([
  ['an empty chat', []],
  ['a chat', [message(2), message(1)]],
])('an own message stands in %s at once, and once only', async (_, before) => {
  const { chat, sendGuildMessage, bodies } = open();
  chat.take({ messages: before, nextBeforeId: null });
  const others = bodies();
  let answer = (_: object) => {};
  sendGuildMessage.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  chat.write('  hello ');
  // Not awaited, so the next checks see the chat while the server still owes its answer.
  const sending = chat.send();
  expect(chat.get().draft).toBe('');
  expect(bodies()).toEqual(['hello…', ...others]);
  // Another read may bring it before the server has answered.
  const mine = { ...message(3, 'ann'), body: 'hello' };
  // A newer message by the viewer with the same words makes chatRows drop the pending row, so
  // hello isn't listed twice.
  chat.take({ messages: [mine, ...before], nextBeforeId: null });
  expect(bodies()).toEqual(['hello', ...others]);
  answer({ message: { id: 3 } });
  await sending;
  expect(bodies()).toEqual(['hello', ...others]);
});

test('a failed message gives its text back, unless something new was written', async () => {
  const { chat, sendGuildMessage, onGone } = open();
  // Body and key together tell a repeated message from a new one.
  const sent = () => sendGuildMessage.mock.calls.map(([, , body, { key }]) => [body, key]);
  sendGuildMessage.mockRejectedValue(new ApiError(429, 'RATE_LIMITED', ''));
  chat.write('hello');
  await chat.send();
  const tooFast = 'You’re sending messages too fast. Wait a moment and try again.';
  expect(chat.get()).toMatchObject({ draft: 'hello', error: tooFast, pending: null });

  // The draft is still the text given back by the failure, so this send goes out with the same key
  // as the first.
  sendGuildMessage.mockRejectedValue(new ApiError(404, 'NOT_FOUND', ''));
  const sending = chat.send();
  // Written while the send is open, so its failure must not put hello back over it.
  chat.write('new');
  // One at a time.
  void chat.send();
  await sending;
  expect(chat.get().draft).toBe('new');
  expect(onGone).toHaveBeenCalledWith('You’re no longer a member of this guild.');
  const [first, again, ...others] = sent();
  expect(again).toEqual(first);
  // Nothing is left after the two calls, so the send made during the open one never reached the
  // server.
  expect(others).toEqual([]);
});

test('written anew, the words of a failed message are another one', async () => {
  const { chat, sendGuildMessage } = open();
  sendGuildMessage.mockRejectedValue(new ApiError(0, 'REQUEST_TIMEOUT', ''));
  // Emptying the field in between is what makes the second gm a new message, although its words
  // are the same.
  for (const words of ['gm', '', 'gm']) {
    chat.write(words);
    await chat.send();
  }
  const keys = sendGuildMessage.mock.calls.map(([, , , { key }]) => key);
  // Counts different keys, not calls, so a repeat under the same key would not change the result.
  expect(new Set(keys).size).toBe(2);
});

test('a message whose answer was lost is sent again as the same draft, and nobody hears of it', async () => {
  const { chat, sendGuildMessage, bodies } = open();
  // Only the first call fails; the second one happens within the same send, which is why no error
  // is left in the state.
  sendGuildMessage.mockRejectedValueOnce(new TypeError('lost'));
  sendGuildMessage.mockResolvedValue({ message: { id: 1 } });
  chat.write('hello');
  await chat.send();
  expect(chat.get()).toMatchObject({ draft: '', error: null });
  expect(bodies()).toEqual(['hello']);
  const [lost, repeated] = sendGuildMessage.mock.calls;
  expect(repeated).toEqual(lost);
});

test('a deletion holds against a read that began before it', async () => {
  const { chat, deleteGuildMessage, bodies } = open();
  chat.take(page(2, 1, null));
  deleteGuildMessage.mockRejectedValueOnce(new ApiError(403, 'FORBIDDEN', ''));
  await chat.remove(2);
  expect(chat.get().error).toBe('You can’t do that in this guild.');
  await chat.remove(2);
  // Still contains message 2, as a read begun before the deletion would, and yet the message stays
  // out.
  chat.take(page(2, 1, null));
  expect(bodies()).toEqual(['message 1']);
});

test('whoever writes without being a member is noticed once, and those from before never', () => {
  const { chat } = open();
  const members = [{ userId: 'ann', role: 'owner', joinedAt: '' }] as const;
  const take = (...messages: GuildChatPage['messages']) =>
    chat.take({ messages: [...messages, message(1, 'left')], nextBeforeId: null });
  // The first page sets what counts as from before: the author of message 1 is no member, but is
  // not reported.
  take();
  expect(chat.noticeNewcomer(members)).toBe(false);
  take(message(2, 'ann'));
  expect(chat.noticeNewcomer(members)).toBe(false);
  // Message 3 is new and by ben, who is not in members. The first call reports him and the second
  // stays quiet about the same message.
  take(message(3), message(2, 'ann'));
  expect(chat.noticeNewcomer(members)).toBe(true);
  expect(chat.noticeNewcomer(members)).toBe(false);
});
