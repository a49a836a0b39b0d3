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
const page = (newest: number, oldest: number, nextBeforeId: number | null = oldest) => ({
  messages: Array.from({ length: newest - oldest + 1 }, (_, at) => message(newest - at)),
  nextBeforeId,
});

beforeEach(() => jest.useFakeTimers());

function open() {
  const getGuildMessages = jest.fn<Promise<GuildChatPage>, [string, (number | null)?]>();
  const sendGuildMessage = jest.fn();
  const deleteGuildMessage = jest.fn();
  const onGone = jest.fn(async () => {});
  const chat = createGuildChat({
    guildId: 'g',
    calls: { getGuildMessages, sendGuildMessage, deleteGuildMessage },
    viewerId: async () => 'ann',
    profileOf: () => null,
    onGone,
    now: Date.now,
  });
  const bodies = () =>
    chatRows(chat.get().held, chat.get().pending, 'ann').map((row) =>
      'pending' in row ? `${row.pending.body}…` : row.message.body,
    );
  return { chat, getGuildMessages, sendGuildMessage, deleteGuildMessage, onGone, bodies };
}
const settle = (ms = 0) => jest.advanceTimersByTimeAsync(ms);

test('an older page that comes late never leaves a hole in the talk', async () => {
  const { chat, getGuildMessages } = open();
  getGuildMessages.mockResolvedValueOnce(page(139, 120));
  const stop = chat.follow();
  await settle();
  let answerOlder = (_: GuildChatPage) => {};
  getGuildMessages.mockReturnValueOnce(
    new Promise((resolve) => {
      answerOlder = resolve;
    }),
  );
  void chat.loadOlder();
  stop();
  getGuildMessages.mockResolvedValueOnce(page(299, 280));
  chat.follow();
  await settle();
  getGuildMessages.mockResolvedValueOnce(page(279, 260));
  answerOlder(page(119, 100));
  await settle();
  expect(getGuildMessages).toHaveBeenLastCalledWith('g', 280);
  const ids = chat.get().held?.messages.map(({ id }) => id) ?? [];
  expect([ids.length, ids[0], ids.at(-1)]).toEqual([40, 299, 260]);
});

test('an own message stands there at once, and once only', async () => {
  const { chat, getGuildMessages, sendGuildMessage, bodies } = open();
  getGuildMessages.mockResolvedValue(page(2, 1, null));
  chat.follow();
  await settle();
  let answer = (_: object) => {};
  sendGuildMessage.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  chat.write('  hello ');
  void chat.send();
  expect(chat.get().draft).toBe('');
  expect(bodies()[0]).toBe('hello…');
  // Another read may bring it before the server has answered.
  const mine = { ...message(3, 'ann'), body: 'hello' };
  getGuildMessages.mockResolvedValue({ messages: [mine, message(2)], nextBeforeId: 2 });
  await settle(5_000);
  expect(bodies()).toEqual(['hello', 'message 2', 'message 1']);
  answer({ message: { id: 3 } });
  await settle();
  expect(bodies()).toEqual(['hello', 'message 2', 'message 1']);
});

test('a refused message gives its text back, unless something new was written', async () => {
  const { chat, sendGuildMessage, onGone } = open();
  sendGuildMessage.mockRejectedValue(new ApiError(429, 'RATE_LIMITED', ''));
  chat.write('hello');
  await chat.send();
  const tooFast = 'You’re sending messages too fast. Wait a moment and try again.';
  expect(chat.get()).toMatchObject({ draft: 'hello', error: tooFast, pending: [] });

  sendGuildMessage.mockRejectedValue(new ApiError(404, 'NOT_FOUND', ''));
  const sending = chat.send();
  chat.write('new');
  await sending;
  expect(chat.get().draft).toBe('new');
  expect(onGone).toHaveBeenCalledWith('You’re no longer a member of this guild.');
});

test('a deletion holds against a read that began before it', async () => {
  const { chat, getGuildMessages, deleteGuildMessage, bodies } = open();
  getGuildMessages.mockResolvedValue(page(2, 1, null));
  chat.follow();
  await settle();
  deleteGuildMessage.mockRejectedValueOnce(new ApiError(403, 'FORBIDDEN', ''));
  await chat.remove(2);
  expect(chat.get().error).toBe('You can’t do that in this guild.');
  await chat.remove(2);
  await settle(5_000);
  expect(bodies()).toEqual(['message 1']);
});
