export type LegacyDeposit = {
  userId?: string;
  chain: string;
  txHash: string;
  logIndex: number;
  amountAtomic: string;
  symbol: string;
  status?: string;
  seenAt: string;
  confirmedAt?: string | null;
  expiredAt?: string | null;
  from?: string | null;
  to?: string | null;
  token?: string | null;
  redemption?: boolean;
};

export type AggDeposit = {
  userId?: string;
  type: 'deposit';
  id: string;
  amountRaw: string;
  tokenSymbol: string;
  decimals: number | null;
  chainId: string;
  status: string;
  source: string;
  fromAddress: string;
  txHash: string;
  createdAt: string;
  updatedAt: string;
};

export type ChainAsset = { symbol: string; address: string; decimals: number };
export type DepositAddresses = {
  userId?: string;
  evm: {
    address: string;
    chains: { chain?: string; chainId: number; assets: ChainAsset[] }[];
  } | null;
  solana?: { address: string; assets: ChainAsset[] } | null;
  polymarketDepositWallet?: string | null;
};

export type AggDepositAddresses = {
  ready: boolean;
  evmAddress: string | null;
  svmAddress: string | null;
  supportedChains: {
    chainId: number;
    name: string;
    withdrawalSupported?: boolean;
    tokens: { symbol: string; address: string }[];
  }[];
};

export type RelayIntent = {
  requestId: string;
  depositAddress: string;
  amountInFormatted: string;
  amountOutFormatted?: string;
  originSymbol: string;
  createdAt: string;
  live?: { status: 'pending' | 'success' | 'failure' | 'refund' };
};
