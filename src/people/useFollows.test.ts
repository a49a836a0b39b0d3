/*
 * Checks that a published follow counts only for the viewer, mocked as 'ann', and that it yields
 * to a later reading but outdoes an earlier one.
 */
import { publishFollow } from './feed/followChannel';
import { follows } from './useFollows';

jest.mock('./ownAccount', () => ({ readViewerId: async () => 'ann' }));

/**
 * A timer's turn lets pending promises, such as the viewer lookup, finish first.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('a follow made elsewhere counts for its own viewer alone, also after a reading that said otherwise', async () => {
  const follow = async (viewerId: string) => {
    publishFollow({ viewerId, targetId: 'bo', following: true });
    await settled();
  };
  const isFollowed = (readAt: number) => follows.of('bo', { follows: false, readAt }).follows;
  await follow('eve');
  expect(isFollowed(0)).toBe(false);
  await follow('ann');
  expect(isFollowed(0)).toBe(true);
  await settled();
  const reading = Date.now() + 1;
  expect(isFollowed(reading)).toBe(false);
  while (Date.now() < reading) await settled();
  await follow('ann');
  expect(isFollowed(reading)).toBe(true);
});
