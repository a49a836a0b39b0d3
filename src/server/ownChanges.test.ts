/*
 * Records the order of change events and requests for several endpoint calls, with `request`
 * mocked so that nothing reaches a server.
 */
import { newDraft } from './draft';
import { followUser, likePost } from './endpoints/accounts';
import { createGuild, createGuildInvite } from './endpoints/guilds';
import { subscribeOwnChanges } from './ownChanges';
import { request } from './request';

jest.mock('./request', () => ({ request: jest.fn(async () => ({})) }));

test('a change is told as it leaves and when it is over, and a question or a like is none', async () => {
  const heard: string[] = [];
  subscribeOwnChanges(({ isOver }) => heard.push(isOver ? 'over' : 'begun'));
  // Each request fails, which proves that 'over' is told after a failure too.
  jest.mocked(request).mockImplementation(async () => {
    heard.push('sent');
    throw new Error('lost');
  });
  const heardOf = async (call: Promise<unknown>) => {
    // The rejection is expected; only the recorded order counts.
    await call.catch(() => {});
    // `splice(0)` returns the entries and empties the list, so the next call starts afresh.
    return heard.splice(0);
  };
  const whole = ['begun', 'sent', 'over'];
  const guild = { slug: 'birds', name: 'Birds' } as Parameters<typeof createGuild>[0];
  expect(await heardOf(followUser('ann', 'ben'))).toEqual(whole);
  expect(await heardOf(createGuild(guild, newDraft()))).toEqual(whole);
  expect(await heardOf(likePost('ann', 'post'))).toEqual(['sent']);
  // Sent by a mere reading, which must set off no others.
  expect(await heardOf(createGuildInvite('birds'))).toEqual(['sent']);
});
