/*
 * Reads the trading account repeatedly until its cash differs from the figure before, then
 * announces settled money. Calling again refills the shared count of looks.
 */
import { fieldsOf } from '../lib/record';
import { type AggAccount, usdOrNull } from '../money/evidence';
import { lookout } from './lookout';
import { latestTradingAccount, moneySettled, readTradingAccount } from './tradingAccount';

const MOST_LOOKS = 60;
let looksLeft = 0;

const cashIn = (account: AggAccount | undefined): number | null =>
  usdOrNull(fieldsOf(account?.managedFunds).totalUsd);

/** Looks for a deposit that somebody has sent and no longer watches, for some minutes. */
export function awaitCash(): void {
  looksLeft = MOST_LOOKS;
  let before: number | null = null;
  lookout.follow('cash', async (_live, person) => {
    looksLeft--;
    // The account at hand sets the baseline. Without one, the first successful read does, and so
    // can't count as a change.
    before ??= cashIn(latestTradingAccount(person)?.account);
    const { account } = await readTradingAccount(person);
    const usd = account.status === 'fulfilled' ? cashIn(account.value) : null;
    const hasChanged = usd !== null && before !== null && usd !== before;
    before = usd ?? before;
    if (hasChanged) moneySettled();
    return hasChanged || looksLeft <= 0;
  });
}
