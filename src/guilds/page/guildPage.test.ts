/*
 * Checks the guild page's state and actions against mocked server calls, without rendering
 * anything. Each test opens a fresh page, queues the next answers on the mocks, runs actions and
 * reads the state back. The cases centre on timing: answers that arrive late, and errors that must
 * outlast a reload or a closed sheet.
 */
import { ApiError } from '../../server/apiError';
import { createGuildPage } from './guildPage';

const guild = { id: 'g', name: 'Night Shift', memberCount: 2, ownerId: 'ann' };
const detail = (viewerRole: string | null) => ({ guild, viewerRole, stats: null });

/**
 * By default the viewer is the owner, "ann", and every call succeeds. The detail carries no
 * invite, so loading creates one, with the code "new".
 */
function open() {
  const calls = {
    createGuildInvite: jest.fn(async () => ({ invite: { code: 'new' } })),
    deleteGuild: jest.fn(),
    getGuild: jest.fn(async (): Promise<object> => detail('owner')),
    getGuildBans: jest.fn(async () => ({ bans: [] })),
    getGuildLeaderboard: jest.fn(async () => ({ entries: [] })),
    getGuildMembers: jest.fn(async () => ({ members: [] })),
    getMe: jest.fn(async () => ({ userId: 'ann' })),
    joinGuild: jest.fn(async (): Promise<object> => ({ bonus: null })),
    leaveGuild: jest.fn(),
    readGuildBadges: jest.fn(async () => []),
    replaceGuildInvite: jest.fn(async () => ({ invite: { code: 'replaced' } })),
    transferGuildOwnership: jest.fn(),
    unbanGuildMember: jest.fn(),
  };
  const onDeleted = jest.fn();
  const page = createGuildPage({ guildId: 'g', view: 'chat', calls: calls as never, onDeleted });
  return { page, calls, onDeleted };
}

test('a slow read never takes back what is known since', async () => {
  const { page, calls } = open();
  // Hands the promise's resolver out, so the test decides when the first read is answered.
  let answer = (_: object) => {};
  calls.getGuild.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const slow = page.load();
  await page.load();
  expect(page.get()).toMatchObject({ role: 'owner', inviteCode: 'new' });
  await page.replaceInvite();
  // The first load has turn 1, and the second has already recorded turn 2 for the detail. This
  // visitor's answer is therefore dropped whole, leaving the role, the view and the replaced code
  // alone.
  answer(detail(null));
  await slow;
  expect(page.get()).toMatchObject({ role: 'owner', view: 'chat', inviteCode: 'replaced' });
});

test('joining and leaving move between the visitor’s and the member’s views', async () => {
  const { page, calls } = open();
  calls.getGuild.mockResolvedValueOnce(detail(null));
  await page.load();
  expect(page.get().view).toBe('activity');

  // Fails only once, so the second attempt below goes through.
  calls.joinGuild.mockRejectedValueOnce(new ApiError(409, 'BONUS_PHONE_USED', ''));
  await page.toggleMembership();
  expect(page.get().actionError).toMatch(/^Another account on this phone/);

  // The reload after joining finds a member, which moves the view from "activity" to "chat" and
  // clears the earlier error.
  calls.getGuild.mockResolvedValueOnce(detail('member'));
  await page.toggleMembership();
  expect(page.get()).toMatchObject({ view: 'chat', actionError: null, busy: false });

  calls.getGuild.mockResolvedValueOnce(detail(null));
  await page.leave();
  expect(calls.leaveGuild).toHaveBeenCalledWith('ann', 'g');
  expect(page.get().view).toBe('activity');
});

test('an owner hears of a hand-over that failed, even after closing its sheet', async () => {
  const { page, calls, onDeleted } = open();
  await page.load();
  await page.leave();
  expect(page.get().transferring).toBe(true);
  // Rejects on every call, because the hand-over is tried twice below.
  calls.transferGuildOwnership.mockRejectedValue(new ApiError(404, 'NOT_FOUND', ''));
  const text = 'They’re no longer in this guild.';
  expect(await page.handOver('ben')).toBe(text);
  expect(page.get().actionError).toBeNull();
  // Not awaited, so the sheet closes while the call is still under way.
  const late = page.handOver('ben');
  page.closeTransfer();
  await late;
  // The hand-over returns its text without waiting for the reload that follows, and the page's
  // error is set only after that reload. This lets the pending promises finish first.
  await new Promise(setImmediate);
  expect(page.get().actionError).toBe(text);

  // A guild that is already gone counts as deleted.
  calls.deleteGuild.mockRejectedValueOnce(new ApiError(404, 'NOT_FOUND', ''));
  await page.remove();
  expect(onDeleted).toHaveBeenCalled();
});
