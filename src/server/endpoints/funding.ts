import { get, post } from '../calls';
import { path } from '../path';
import type {
  AggDeposit,
  AggDepositAddresses,
  DepositAddresses,
  LegacyDeposit,
  RelayIntent,
} from '../records/funding';
import type { RequestOptions } from '../request';

export const RELAY_CHAIN_IDS = {
  ethereum: 1,
  base: 8453,
  polygon: 137,
  bnb: 56,
  solana: 792703809,
};

export const getDepositAddresses = (userId: string) =>
  get<DepositAddresses>(path`/api/users/${userId}/deposit-addresses`);
export const getAggDepositAddresses = () =>
  get<AggDepositAddresses>(path`/api/agg/deposit-addresses`);
export const getDeposits = (userId: string, limit = 20, options?: RequestOptions) =>
  get<{ userId: string; deposits: LegacyDeposit[] }>(
    path`/api/users/${userId}/deposits${{ limit }}`,
    options,
  );
export const getAggDeposits = ({
  limit = 100,
  cursor,
  ...options
}: RequestOptions & { limit?: number; cursor?: string | null } = {}) =>
  get<{
    userId: string;
    deposits: AggDeposit[];
    source?: string;
    hasMore?: boolean;
    nextCursor?: string | null;
  }>(path`/api/agg/deposits${{ limit, cursor }}`, options);

export const getRelayAssets = (userId: string, chainId: number) =>
  get<{ available: boolean; assets: unknown }>(
    path`/api/users/${userId}/deposits/relay-assets${{ chainId }}`,
  );
export const createRelayAddress = (
  userId: string,
  body: { originChainId: number; originCurrency: string; amountAtomic: string },
) => post<{ intent: RelayIntent }>(path`/api/users/${userId}/deposits/relay-address`, body);
export const getRelayIntents = (userId: string, limit = 10) =>
  get<{ intents: RelayIntent[] }>(path`/api/users/${userId}/deposits/relay-intents${{ limit }}`);

export const getCoinbaseOnrampConfig = (userId: string) =>
  get(path`/api/users/${userId}/fiat/coinbase/config`);
export const getPendingCoinbaseDeposit = (userId: string) =>
  get(path`/api/users/${userId}/fiat/coinbase/pending`);
export const createCoinbaseDepositSession = (userId: string, body: unknown) =>
  post(path`/api/users/${userId}/fiat/coinbase/sessions`, body);
export const getCoinbaseDepositSession = (userId: string, sessionId: string) =>
  get(path`/api/users/${userId}/fiat/coinbase/sessions/${sessionId}`);

export const getStripeOnrampConfig = (userId: string) =>
  get(path`/api/users/${userId}/fiat/stripe/config`);
export const getPendingStripeDeposit = (userId: string) =>
  get(path`/api/users/${userId}/fiat/stripe/sessions/pending`);

export type StripeSessionRequest = {
  flowId: string;
  paymentToken: string;
  requestId: string;
  fiatAmount: string;
};

export const stripeDepositApi = {
  createFlow: (userId: string, email: string) =>
    post(path`/api/users/${userId}/fiat/stripe/flows`, { email }),
  authorizeFlow: (userId: string, flowId: string, customerId: string) =>
    post(path`/api/users/${userId}/fiat/stripe/flows/${flowId}/authorize`, { customerId }),
  getCustomer: (userId: string, flowId: string) =>
    get(path`/api/users/${userId}/fiat/stripe/flows/${flowId}/customer`),
  createSession: (userId: string, body: StripeSessionRequest) =>
    post(path`/api/users/${userId}/fiat/stripe/sessions`, body),
  checkout: (userId: string, sessionId: string) =>
    post(path`/api/users/${userId}/fiat/stripe/sessions/${sessionId}/checkout`, {}),
};

type MigrationReply = { migration: unknown };

export const getFundingMigration = (id?: string | null, options?: RequestOptions) =>
  get<MigrationReply>(
    id ? path`/api/agg/funding/migration/${id}` : path`/api/agg/funding/migration`,
    options,
  );
export const previewFundingMigration = (options?: RequestOptions) =>
  post<{ preview: unknown }>(path`/api/agg/funding/migration/preview`, {}, options);
export const confirmFundingMigration = (
  body: { previewId: string; idempotencyKey: string },
  options?: RequestOptions,
) => post<MigrationReply>(path`/api/agg/funding/migration/confirm`, body, options);
export const checkFundingMigration = (migrationId: string, options?: RequestOptions) =>
  post<MigrationReply>(path`/api/agg/funding/migration/${migrationId}/check`, {}, options);
export const cancelFundingMigration = (migrationId: string, options?: RequestOptions) =>
  post<MigrationReply>(path`/api/agg/funding/migration/${migrationId}/cancel`, {}, options);
