import type { AggTradingState } from '../trading/useAggTrading';

/** Why the last try came to nothing, where the account is free for another one. */
export const lastTryError = (trading: AggTradingState, ready: boolean): string | null =>
  ready && trading.usable && !trading.pending && trading.accountRestricted !== true
    ? trading.error
    : null;
