/*
 * Gives two known accounts a past, so that the sandbox opens with money already moved. Deposits
 * and trades run through the same ledger functions first and carry dates counted back from the
 * sandbox's clock. The demo wallet gets deposits, then trades, and markResults last; the legacy
 * wallet gets one deposit and a drawn value line. An account that does not exist is passed over.
 */
import { accountByEmail } from '../accounts/accounts';
import { DEMO_EMAIL, LEGACY_EMAIL } from '../accounts/seed';
import { DAY } from '../markets/calendar';
import { listingsAt, roundFor } from '../markets/catalogue';
import { roundMarket } from '../markets/rounds';
import { type TradedOutcome, tradedOutcome } from '../markets/trading';
import type { Sandbox } from '../sandbox';
import { micros, wholeSteps } from './amounts';
import { finishDeposit, receiveDeposit } from './deposits';
import { addPastTrade } from './pastTrades';
import { markResults } from './results';
import { walletFor } from './wallet';
import type { Wallet } from './world';

const HISTORY_DAYS = 45;

export function seedMoney(sandbox: Sandbox): void {
  const demo = accountByEmail(sandbox, DEMO_EMAIL);
  const legacy = accountByEmail(sandbox, LEGACY_EMAIL);
  if (demo) seedDemo(sandbox, walletFor(sandbox, demo.userId));
  if (!legacy) return;
  const wallet = walletFor(sandbox, legacy.userId);
  Object.assign(wallet, { system: 'legacy', executionProvider: 'legacy' });
  pastDeposit(sandbox, wallet, 640, 12);
  seedHistory(sandbox, wallet, 600, 640);
}

/** An account somebody has used for weeks: open, sold, won and lost positions, and money moved. */
function seedDemo(sandbox: Sandbox, wallet: Wallet) {
  // The deposits come before the buys they pay for: $3,000 in, against at most $796 for the eight
  // open positions and $45 for the two rounds.
  pastDeposit(sandbox, wallet, 2500, HISTORY_DAYS);
  pastDeposit(sandbox, wallet, 500, 9);
  const open = openOutcomes(sandbox);
  // Spreads the picks over the whole list: 20 outcomes give a step of 2 and the places 0, 2, up to
  // 14. Below eight outcomes the division gives 0, and index % 0 would match nothing, hence the
  // floor of 1.
  const step = Math.max(1, Math.floor(open.length / 8));
  const chosen = open.filter((_, index) => index % step === 0).slice(0, 8);
  chosen.forEach((outcome, index) => {
    const price = entryPrice(outcome, index);
    trade(sandbox, wallet, outcome, {
      side: 'buy',
      price,
      dollars: 40 + index * 17,
      days: 20 - index,
    });
  });
  const [sold] = chosen;
  if (sold) {
    // Sells part of the first position at a gain. Bought at 0.40, $40 is 100 shares; $25 at 0.52
    // sells about 48, so some stay open.
    const price = Math.min(0.97, entryPrice(sold, 0) * 1.3);
    trade(sandbox, wallet, sold, { side: 'sell', price, dollars: 25, days: 3 });
  }
  for (const [index, outcome] of finishedRounds(sandbox).entries()) {
    trade(sandbox, wallet, outcome, {
      side: 'buy',
      price: 0.5,
      dollars: 20 + index * 5,
      days: 0.02,
    });
  }
  // Must follow the trades, since it goes through the positions they left and settles those whose
  // market is decided.
  markResults(sandbox, wallet);
}

const openOutcomes = (sandbox: Sandbox): TradedOutcome[] =>
  listingsAt(sandbox.now())
    .filter(({ inLists }) => inLists)
    .flatMap(({ market }, index) => tradedOutcome(sandbox, market.conditionId, index % 2) ?? [])
    .filter(({ tradeable, ask, closesAtMs }) => {
      // A market without a closing time counts as closing at 0 and drops out, so that seeded
      // positions stay open for more than a day.
      const lasting = (closesAtMs ?? 0) > sandbox.now() + DAY;
      return tradeable && lasting && ask !== null && ask > 0.08 && ask < 0.92;
    });

/** One round won and one lost, so that there is a payout to claim. */
function finishedRounds(sandbox: Sandbox): TradedOutcome[] {
  const round = roundFor('BTC', '15m', sandbox.now() - 45 * 60_000);
  const other = roundFor('ETH', '15m', sandbox.now() - 45 * 60_000);
  const outcomes = [round, other].map((one) =>
    one
      ? [0, 1].flatMap((side) => tradedOutcome(sandbox, roundMarket(one).conditionId, side) ?? [])
      : [],
  );
  // Both sides of a round are fetched because the winner isn't known beforehand. An undecided
  // round has won as null and matches neither search.
  const won = outcomes[0]?.find((outcome) => outcome.won === true);
  const lost = outcomes[1]?.find((outcome) => outcome.won === false);
  return [won, lost].filter((outcome) => outcome !== undefined);
}

/**
 * The factors run 0.78, 0.90, 1.02, 1.14 and repeat, so some positions stand at a gain and others
 * at a loss: an ask of 0.50 gives 0.39, 0.45, 0.51 and 0.57.
 */
const entryPrice = ({ ask }: TradedOutcome, index: number): number =>
  Math.min(0.95, Math.max(0.05, (ask ?? 0.5) * (0.78 + (index % 4) * 0.12)));

type Dealt = { side: 'buy' | 'sell'; price: number; dollars: number; days: number };

function trade(sandbox: Sandbox, wallet: Wallet, outcome: TradedOutcome, dealt: Dealt) {
  // Rounded before the division, so that the shares fit the price that is recorded.
  const price = Math.round(dealt.price * 1000) / 1000;
  const shares = wholeSteps(micros(dealt.dollars) / price);
  const atMs = Math.round(sandbox.now() - dealt.days * DAY);
  addPastTrade(sandbox, wallet, outcome, { side: dealt.side, price, shares, atMs });
}

function pastDeposit(sandbox: Sandbox, wallet: Wallet, dollars: number, days: number) {
  const deposit = receiveDeposit(sandbox, wallet, micros(dollars));
  finishDeposit(sandbox, wallet, deposit, 'completed');
  // Dates the deposit after it has been finished, as if it had taken 90 seconds that many days
  // ago.
  const at = sandbox.now() - days * DAY;
  Object.assign(deposit, { createdAt: at, updatedAt: at + 90_000 });
}

/** A wandering line from one value to the other. */
function seedHistory(sandbox: Sandbox, wallet: Wallet, from: number, to: number) {
  // 180 points, six hours apart, the last one a millisecond before now.
  const steps = HISTORY_DAYS * 4;
  const sway = Math.max(12, Math.abs(to - from) / 3);
  let drift = 0;
  wallet.history = Array.from({ length: steps }, (_, index) => {
    const done = (index + 1) / steps;
    // Each point keeps 92% of the last drift and adds a random push of at most half the sway. The
    // drift's weight, 1 - done, falls to 0 at the last point, so the line ends exactly on the
    // target value.
    drift = drift * 0.92 + (sandbox.random() - 0.5) * sway;
    return {
      atMs: sandbox.now() - (steps - index - 1) * (DAY / 4) - 1,
      usd: Math.round((from + (to - from) * done + drift * (1 - done)) * 100) / 100,
    };
  });
}
