/*
 * Runs the moderation controller against a fake API and a fake clock. The tests cover the waits
 * between first loads, which targets open the dialog, what a report sends, and how blocks and
 * unblocks are confirmed one at a time. Each test makes its own controller, so no state passes
 * between them, and overrides the fake's good replies where it needs a failure.
 */
import type { ModerationTarget } from '../people/moderationSlot';
import { newDraft } from '../server/draft';
import { createModerationController, type ModerationApi } from './controller';

/**
 * Written out again because the controller does not export its text; the two must change together.
 */
const UNCONFIRMED = 'We could not confirm this request. Check your connection and try again.';

const target = (change: Partial<ModerationTarget> = {}): ModerationTarget => ({
  subjectType: 'post',
  subjectId: 'post-1',
  authorId: 'ann-id',
  authorName: 'ann',
  label: 'post',
  ...change,
});

/**
 * Moves the clock by nothing, yet lets waiting promise callbacks run.
 */
const settled = () => jest.advanceTimersByTimeAsync(0);

/**
 * `satisfies` checks the fake against the real shape but keeps the jest types, so tests can still
 * call mockRejectedValue and the like. `blocks` is typed unknown to let them send malformed lists.
 */
function open() {
  const api = {
    getMe: jest.fn(async () => ({ userId: 'me' })),
    getBlockedUsers: jest.fn(async (): Promise<{ blocks?: unknown }> => ({ blocks: ['old'] })),
    reportContent: jest.fn(async () => ({ reportId: 'r', status: 'open' })),
    blockUser: jest.fn(async () => ({ blocked: true })),
    unblockUser: jest.fn(async () => ({ blocked: false })),
  } satisfies ModerationApi;
  return { api, controller: createModerationController(api) };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the first load is tried again until it succeeds, and later failures keep what is known', async () => {
  const { api, controller } = open();
  api.getMe.mockRejectedValue(new Error());
  // Left running on purpose: the second call joins this load, so getMe is asked once.
  void controller.refresh();
  await controller.refresh();
  expect(api.getMe).toHaveBeenCalledTimes(1);
  // Each pair is a further wait and the total of calls after it. The first two add up to the 2,000
  // ms delay, to show that nothing happens a millisecond early; the last two show the 60-second
  // delay repeating.
  for (const [wait, calls] of [
    [1_999, 1],
    [1, 2],
    [5_000, 3],
    [15_000, 4],
    [30_000, 5],
    [60_000, 6],
    [60_000, 7],
  ] as const) {
    await jest.advanceTimersByTimeAsync(wait);
    expect(api.getMe).toHaveBeenCalledTimes(calls);
  }
  api.getMe.mockResolvedValue({ userId: 'me' });
  await controller.refresh();
  expect(controller.getState()).toMatchObject({ viewerId: 'me', blocked: ['old'], error: null });

  // A missing list, something that is not a list, and a list with a number in it must each count
  // as a failed load.
  for (const blocks of [undefined, 'all', [1]]) {
    api.getBlockedUsers.mockResolvedValueOnce({ blocks });
    await controller.refresh();
    expect(controller.getState()).toMatchObject({ blocked: ['old'], loading: false });
    expect(controller.getState().error).toMatch(/could not be loaded/);
  }
  // Two minutes outlast the longest delay. The timer left from the last failure fires within them,
  // but finds the viewer known and asks nothing.
  const calls = api.getMe.mock.calls.length;
  await jest.advanceTimersByTimeAsync(120_000);
  expect(api.getMe).toHaveBeenCalledTimes(calls);
});

test('the dialog opens for others’ content only, even before the viewer is known', async () => {
  const { controller } = open();
  controller.open(target({ subjectId: '' }));
  expect(controller.getState().target).toBeNull();
  // The viewer is not known yet, so their own content cannot be refused. The load that this starts
  // learns the id and clears the target.
  controller.open(target({ authorId: 'me' }));
  expect(controller.getState().target).not.toBeNull();
  await settled();
  expect(controller.getState()).toMatchObject({ viewerId: 'me', target: null });
});

test('a report names the very item, keeps its length, and counts only once it is in the queue', async () => {
  const { api, controller } = open();
  await controller.refresh();
  controller.open(target({ context: 'Trade 7' }));
  const draft = newDraft();
  await controller.report('  ', draft);
  expect(controller.getState().error).toBe('Tell us why you are reporting this content.');
  // 'Trade 7: ' takes 9 characters, so 492 more make 501 and are refused, while the 491 sent
  // further down make exactly 500.
  await controller.report('x'.repeat(492), draft);
  expect(controller.getState().error).toBe('Keep your report under 500 characters.');
  expect(api.reportContent).not.toHaveBeenCalled();

  // An id alone is no receipt: the status must be 'open'. Busy has to fall again, or the next
  // report would be ignored.
  api.reportContent.mockResolvedValueOnce({ reportId: 'r', status: 'closed' });
  await controller.report(' spam ', draft);
  expect(controller.getState()).toMatchObject({ error: UNCONFIRMED, success: null, busy: false });
  await controller.report('x'.repeat(491), draft);
  expect(controller.getState().success).toMatch(/^Report received\./);
  expect(api.reportContent.mock.calls).toEqual([
    ['me', { subjectType: 'post', subjectId: 'post-1', reason: 'Trade 7: spam' }, draft],
    ['me', expect.objectContaining({ reason: `Trade 7: ${'x'.repeat(491)}` }), draft],
  ]);
});

test('a block shows once it is confirmed, by one request at a time, for the same account', async () => {
  const { api, controller } = open();
  await controller.refresh();
  controller.open(target());
  // The block overtakes this load, which is why loading is already false below and the load's
  // reply is dropped. The second block and the close are ignored while the first is on its way.
  const load = controller.refresh();
  const block = controller.block();
  void controller.block();
  controller.close();
  expect(controller.getState()).toMatchObject({ busy: true, loading: false, target: target() });
  await Promise.all([load, block]);
  expect(api.blockUser.mock.calls).toEqual([['me', 'ann-id']]);
  expect(controller.getState()).toMatchObject({ blocked: ['old', 'ann-id'], busy: false });
  expect(controller.getState().names).toEqual({ 'ann-id': 'ann' });

  // A reply that still says blocked does not confirm an unblock, so 'old' stays until the second
  // try.
  api.unblockUser.mockResolvedValueOnce({ blocked: true });
  await controller.unblock('old');
  expect(controller.getState()).toMatchObject({ blocked: ['old', 'ann-id'], error: UNCONFIRMED });
  await controller.unblock('old');
  expect(controller.getState()).toMatchObject({ blocked: ['ann-id'], error: null, success: null });

  // Another id from getMe stops the change before it is sent, so the count of unblock calls stays
  // at two.
  api.getMe.mockResolvedValueOnce({ userId: 'somebody else' });
  await controller.unblock('ann-id');
  expect(controller.getState()).toMatchObject({ blocked: ['ann-id'], error: UNCONFIRMED });
  expect(api.unblockUser).toHaveBeenCalledTimes(2);

  const listener = jest.fn();
  controller.subscribe(listener);
  const late = controller.unblock('ann-id');
  // Forgets what was heard as the request began; only silence after dispose is being tested.
  listener.mockClear();
  controller.dispose();
  await late;
  expect(listener).not.toHaveBeenCalled();
});
