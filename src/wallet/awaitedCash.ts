import { fieldsOf } from '../lib/record';
import { usdOrNull } from '../money/evidence';
import { lookout } from './lookout';
import { readTradingAccount } from './tradingAccount';

const MOST_LOOKS = 60;
let looksLeft = 0;

/**
 * Looks for a deposit that somebody has sent and no longer watches, for some minutes. Whoever reads
 * the account notices the money by itself.
 */
export function awaitCash(): void {
  looksLeft = MOST_LOOKS;
  let before: number | null = null;
  lookout.follow('cash', async (_live, person) => {
    looksLeft--;
    const { account } = await readTradingAccount(person);
    const read = account.status === 'fulfilled' ? account.value.managedFunds : null;
    const usd = usdOrNull(fieldsOf(read).totalUsd);
    const hasChanged = usd !== null && before !== null && usd !== before;
    before = usd ?? before;
    return hasChanged || looksLeft <= 0;
  });
}
