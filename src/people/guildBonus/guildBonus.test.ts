/*
 * Runs the store against two fake endpoints and a fake clock, and checks which calls go out and
 * when. start() signs in 'ann' and gives back the store's methods with three helpers. `after`
 * moves the clock and returns the names sent since its last call, so each expectation covers just
 * the stretch of time before it.
 */
import { ApiError } from '../../server/apiError';
import type { RequestOptions } from '../../server/request';
import { createGuildBonus } from './guildBonus';
import { testBonusReply } from './testBonus';

const HIDDEN = { show: false };
const CREDITED = testBonusReply({ viewer: { state: 'credited' } });

// Jest's fake timers replace Date as well, so moving the timers also moves the time that the store
// compares.
beforeEach(() => jest.useFakeTimers());

function start(reply: unknown = testBonusReply()) {
  let answer = reply;
  const sent: string[] = [];
  const endpoint = (name: string) => async (options: RequestOptions) => {
    // Leaves a gap between the call and its dispatch, in which a test can change the identity.
    await Promise.resolve();
    options.beforeDispatch?.();
    // Recorded after beforeDispatch, so a call that the hook refuses doesn't count as sent.
    sent.push(name);
    if (answer instanceof Error) throw answer;
    return answer;
  };
  // Built inside start(), after beforeEach, so that Date.now is the fake one.
  const store = createGuildBonus({
    read: endpoint('read'),
    check: endpoint('check'),
    now: Date.now,
    after: (ms, run) => void setTimeout(run, ms),
  });
  store.setGuildBonusIdentity('ann');
  return {
    ...store,
    view: () => store.guildBonusView('ann'),
    answerWith: (next: unknown) => {
      answer = next;
    },
    /** What was sent since the last look, after some time. */
    async after(ms = 0) {
      await jest.advanceTimersByTimeAsync(ms);
      // Empties the array while returning it, so no name is reported twice.
      return sent.splice(0);
    },
  };
}

test('routine reads and checks keep their distance, and what people do is looked at soon', async () => {
  const bonus = start();
  expect(bonus.view().loading).toBe(true);
  void bonus.syncGuildBonus('open');
  expect(await bonus.after()).toEqual(['read', 'check']);
  expect(bonus.view()).toMatchObject({ shown: true, loading: false });

  void bonus.syncGuildBonus('home');
  expect(await bonus.after(10_000)).toEqual([]);
  void bonus.syncGuildBonus('home');
  expect(await bonus.after(6_000)).toEqual([]);
  void bonus.syncGuildBonus('home');
  // The clock stands at 16 s when this is asked: past the 15 s between reads on the home screen,
  // but short of the 30 s between routine checks.
  expect(await bonus.after(14_000)).toEqual(['read']);

  void bonus.syncGuildBonus('guild', 'elsewhere');
  expect(await bonus.after()).toEqual([]);
  void bonus.syncGuildBonus('guild', 'a_slug');
  // The last check went out at 0 s and it is now 30 s, so a routine check is due again, provided
  // the guild is in the list.
  expect(await bonus.after(2_000)).toEqual(['check']);
  void bonus.guildBonusFollowed();
  expect(await bonus.after()).toEqual(['read']);
  void bonus.pullGuildBonus();
  // The follow came 2 s after the last check, which leaves 3 s of the 5 s gap. The pull forces its
  // own read but shares the check that is already waiting.
  expect(await bonus.after(2_999)).toEqual(['read']);
  expect(await bonus.after(1)).toEqual(['check']);
  // A deposit or a trade is over.
  void bonus.guildBonusSettled();
  expect(await bonus.after(5_000)).toEqual(['check']);
});

test('forced reads during a read lead to one more', async () => {
  const bonus = start();
  void bonus.refreshGuildBonus();
  void bonus.refreshGuildBonus();
  void bonus.refreshGuildBonus();
  // The first call starts a read; the other two share one queued read behind it.
  expect(await bonus.after()).toEqual(['read', 'read']);
});

test('a rate limit stops even forced reads, and a failure hides the bonus until the next read', async () => {
  const bonus = start();
  await bonus.syncGuildBonus('open');
  await bonus.after();
  bonus.answerWith(new ApiError(429, 'RATE_LIMITED', '', null, 20_000));
  await bonus.refreshGuildBonus();
  expect(bonus.view().shown).toBe(false);
  bonus.answerWith(testBonusReply());
  await bonus.after();
  void bonus.refreshGuildBonus();
  // The pause refuses the forced read outright. Nothing is queued for its end, so 20 s later there
  // is still no read until somebody asks again.
  expect(await bonus.after(20_000)).toEqual([]);
  void bonus.refreshGuildBonus();
  expect(await bonus.after()).toEqual(['read']);
  expect(bonus.view().shown).toBe(true);
});

test('a clock set back doesn’t stretch a rate limit', async () => {
  const bonus = start();
  const limited = new ApiError(429, 'RATE_LIMITED', '', null, 20_000);
  const setBack = () => jest.setSystemTime(Date.now() - 3 * 3_600_000);
  await bonus.syncGuildBonus('open');
  await bonus.after(30_000);
  bonus.answerWith(limited);
  await bonus.syncGuildBonus('guild', 'a_slug');
  expect(await bonus.after()).toEqual(['check']);
  setBack();
  bonus.answerWith(testBonusReply());
  void bonus.pullGuildBonus();
  // Reads have a pause of their own, so only the check is held back by the limit that the check
  // ran into.
  expect(await bonus.after(20_000)).toEqual(['read']);
  void bonus.pullGuildBonus();
  // The last check now lies almost three hours in the future. Its negative age counts as outside
  // the gap, so the check goes out.
  expect(await bonus.after()).toEqual(['read', 'check']);

  bonus.answerWith(limited);
  await bonus.refreshGuildBonus();
  await bonus.after();
  setBack();
  void bonus.refreshGuildBonus();
  expect(await bonus.after(20_000)).toEqual([]);
  void bonus.refreshGuildBonus();
  expect(await bonus.after()).toEqual(['read']);
});

test('a hidden bonus is asked for rarely, unless a join tells of it', async () => {
  const bonus = start(HIDDEN);
  await bonus.syncGuildBonus('open');
  await bonus.after(299_000);
  void bonus.syncGuildBonus('page');
  void bonus.guildBonusFollowed();
  void bonus.guildBonusJoined({});
  expect(await bonus.after()).toEqual([]);
  bonus.answerWith(testBonusReply());
  // The key alone matters: `bonus: null` leads to a forced read, while the empty reply above
  // didn't.
  void bonus.guildBonusJoined({ bonus: null });
  expect(await bonus.after()).toEqual(['read', 'check']);
});

test('after a trade the bonus is read more often, until it is earned', async () => {
  const bonus = start();
  await bonus.syncGuildBonus('open');
  await bonus.after();
  bonus.guildBonusTraded();
  bonus.guildBonusTraded();
  // Ticks fall at 30 s and 60 s. The second trade extends the watch but starts no second timer.
  expect(await bonus.after(60_000)).toEqual(['read', 'read']);
  bonus.answerWith(CREDITED);
  // This read brings 'credited', so the next tick finds nothing to watch and ends the chain.
  expect(await bonus.after(30_000)).toEqual(['read']);
  void bonus.guildBonusHomeTick();
  expect(await bonus.after(300_000)).toEqual([]);
  // The bonus itself may have been cashed out.
  void bonus.guildBonusSettled();
  expect(await bonus.after(300_000)).toEqual(['read']);
});

test('nothing of one person reaches the next', async () => {
  const bonus = start();
  const left = bonus.syncGuildBonus('open');
  bonus.setGuildBonusIdentity('ben');
  // The store has changed before dispatch, so beforeDispatch throws; the store handles the failure
  // and the promise still resolves.
  await left;
  expect(await bonus.after()).toEqual([]);
  expect(bonus.view()).toMatchObject({ shown: false, loading: false });
  expect(bonus.guildBonusView('ben').loading).toBe(true);
});
