/*
 * Checks what joinForBonus reports to the bonus, with both of its listeners mocked. The caller
 * must get the join's own reply or error back unchanged.
 */
import { ApiError } from '../../server/apiError';
import { guildBonusJoined, guildBonusJoinRefused } from './guildBonus';
import { joinForBonus } from './joinForBonus';

jest.mock('./guildBonus', () => ({
  guildBonusJoined: jest.fn(async () => {}),
  guildBonusJoinRefused: jest.fn(async () => {}),
}));

test('the bonus hears of a join, and of a refusal only where it was the reason', async () => {
  // Both refusals have status 409, so only the error's code can tell them apart.
  const closed = new ApiError(409, 'CLOSED', '');
  await expect(joinForBonus(() => Promise.reject(closed))).rejects.toBe(closed);
  expect(guildBonusJoinRefused).not.toHaveBeenCalled();

  const phoneUsed = new ApiError(409, 'BONUS_PHONE_USED', '');
  await expect(joinForBonus(() => Promise.reject(phoneUsed))).rejects.toBe(phoneUsed);
  expect(guildBonusJoinRefused).toHaveBeenCalled();
  expect(guildBonusJoined).not.toHaveBeenCalled();

  expect(await joinForBonus(async () => ({ bonus: null }))).toEqual({ bonus: null });
  // The reply is handed on whole, because guildBonusJoined looks for its `bonus` key.
  expect(guildBonusJoined).toHaveBeenCalledWith({ bonus: null });
});
