import { type AccountsWorld, freshAccounts } from './accounts/world';
import { type ControlWorld, freshControl } from './control/world';
import { type FundingWorld, freshFunding } from './funding/world';
import { freshMarkets, type MarketsWorld } from './markets/world';
import { freshMoney, type MoneyWorld } from './money/world';
import { freshPush, type PushWorld } from './push/world';
import { freshSocial, type SocialWorld } from './social/world';

/** What was answered to a call, by whose it was, where it went and under which key. */
type KeyedAnswer = { call: string; asked: string; answer: unknown };

/** Everything the sandbox remembers. Plain JSON; each area declares its own slice. */
export type World = {
  clockShiftMs: number;
  accounts: AccountsWorld;
  answers: KeyedAnswer[];
  control: ControlWorld;
  funding: FundingWorld;
  markets: MarketsWorld;
  money: MoneyWorld;
  push: PushWorld;
  social: SocialWorld;
};

export const freshWorld = (): World => ({
  clockShiftMs: 0,
  accounts: freshAccounts(),
  answers: [],
  control: freshControl(),
  funding: freshFunding(),
  markets: freshMarkets(),
  money: freshMoney(),
  push: freshPush(),
  social: freshSocial(),
});
