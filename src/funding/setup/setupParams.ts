export type SetupParams = Partial<
  Record<'name' | 'avatar' | 'photo' | 'view' | 'amount' | 'network' | 'method', string>
>;

export type SetupStep =
  | 'welcome'
  | 'interests'
  | 'follows'
  | 'funds'
  | 'deposit'
  | 'incoming'
  | 'invite'
  | 'broker'
  | 'notifications';

export type DepositMethod = 'crypto' | 'card';

/** What the way in asks for; the first visit always starts from an empty page. */
export type SetupEntry = {
  /** Only adds funds, and goes back to where it was opened. */
  fundsOnly: boolean;
  method: DepositMethod;
  amount: string;
  network: string;
};

const FIRST_NETWORK = 'ethereum';

export const entryFundsAmount = (amount: string | undefined): string =>
  amount && /^\d{1,6}(?:\.\d{1,2})?$/.test(amount) && Number(amount) > 0 ? amount : '';

export function setupEntry({ view, amount, network, method }: SetupParams): SetupEntry {
  const fundsOnly = view === 'funds';
  return {
    fundsOnly,
    method: method === 'card' ? 'card' : 'crypto',
    amount: fundsOnly ? entryFundsAmount(amount) : '',
    network: fundsOnly && network && /^[a-z]{2,20}$/.test(network) ? network : FIRST_NETWORK,
  };
}
