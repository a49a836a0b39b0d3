/*
 * Builds the requests that bring funds into an account: deposit addresses, relay deposits, two
 * fiat providers and a funding migration. Each function fills in a path, picks a reader for the
 * reply and hands both to get or post, so no state is kept here. Calls with asSent leave the shape
 * of the reply to the caller. The Stripe and migration calls come in sequences in which the caller
 * carries an id from one step to the next.
 */
import { asSent, record } from '../../lib/reader';
import { get, post } from '../calls';
import { path } from '../path';
import {
  readAggDepositAddresses,
  readDepositAddresses,
  readRelayAddress,
  readRelayAssets,
  readRelayIntents,
} from '../records/funding';
import type { RequestOptions } from '../request';

/**
 * The first four are the chains' public EVM chain ids. Solana has no such id, so its number means
 * something only to the relay side and can't be swapped for a general one.
 */
export const RELAY_CHAIN_IDS = {
  ethereum: 1,
  base: 8453,
  polygon: 137,
  bnb: 56,
  solana: 792703809,
};

export const getDepositAddresses = (userId: string) =>
  get(path`/api/users/${userId}/deposit-addresses`, readDepositAddresses);
export const getAggDepositAddresses = () =>
  get(path`/api/agg/deposit-addresses`, readAggDepositAddresses);
export const getDeposits = (userId: string, limit = 20, options?: RequestOptions) =>
  get(path`/api/users/${userId}/deposits${{ limit }}`, asSent, options);
/**
 * The limit and cursor are taken out of the argument and go into the query, while whatever remains
 * is passed on as request options. Called with nothing, it asks for 100 deposits with no cursor.
 */
export const getAggDeposits = ({
  limit = 100,
  cursor,
  ...options
}: RequestOptions & { limit?: number; cursor?: string | null } = {}) =>
  get(path`/api/agg/deposits${{ limit, cursor }}`, asSent, options);

export const getRelayAssets = (userId: string, chainId: number) =>
  get(path`/api/users/${userId}/deposits/relay-assets${{ chainId }}`, readRelayAssets);
export const createRelayAddress = (
  userId: string,
  body: { originChainId: number; originCurrency: string; amountAtomic: string },
) => post(path`/api/users/${userId}/deposits/relay-address`, readRelayAddress, body);
export const getRelayIntents = (userId: string, limit = 10) =>
  get(path`/api/users/${userId}/deposits/relay-intents${{ limit }}`, readRelayIntents);

export const getCoinbaseOnrampConfig = (userId: string) =>
  get(path`/api/users/${userId}/fiat/coinbase/config`, asSent);
export const getPendingCoinbaseDeposit = (userId: string) =>
  get(path`/api/users/${userId}/fiat/coinbase/pending`, asSent);
export const createCoinbaseDepositSession = (userId: string, body: unknown) =>
  post(path`/api/users/${userId}/fiat/coinbase/sessions`, asSent, body);
export const getCoinbaseDepositSession = (userId: string, sessionId: string) =>
  get(path`/api/users/${userId}/fiat/coinbase/sessions/${sessionId}`, asSent);

export const getStripeOnrampConfig = (userId: string) =>
  get(path`/api/users/${userId}/fiat/stripe/config`, asSent);
export const getPendingStripeDeposit = (userId: string) =>
  get(path`/api/users/${userId}/fiat/stripe/sessions/pending`, asSent);

/**
 * The flowId ties a session to a flow that was opened beforehand, so this body can't be filled in
 * until createFlow has been answered.
 */
export type StripeSessionRequest = {
  flowId: string;
  paymentToken: string;
  requestId: string;
  fiatAmount: string;
};

/**
 * The ids set the order of calls: authorizeFlow and getCustomer need a flow id, createSession
 * takes that id in its body, and checkout needs a session id. Nothing here remembers either id
 * between calls.
 */
export const stripeDepositApi = {
  createFlow: (userId: string, email: string) =>
    post(path`/api/users/${userId}/fiat/stripe/flows`, asSent, { email }),
  authorizeFlow: (userId: string, flowId: string, customerId: string) =>
    post(path`/api/users/${userId}/fiat/stripe/flows/${flowId}/authorize`, asSent, {
      customerId,
    }),
  getCustomer: (userId: string, flowId: string) =>
    get(path`/api/users/${userId}/fiat/stripe/flows/${flowId}/customer`, asSent),
  createSession: (userId: string, body: StripeSessionRequest) =>
    post(path`/api/users/${userId}/fiat/stripe/sessions`, asSent, body),
  checkout: (userId: string, sessionId: string) =>
    post(path`/api/users/${userId}/fiat/stripe/sessions/${sessionId}/checkout`, asSent, {}),
};

/**
 * Names just the outer field of the reply and leaves its content to asSent, so callers must check
 * the migration's own fields before relying on them.
 */
const readMigration = record({ migration: asSent });
const readMigrationPreview = record({ preview: asSent });

/**
 * A null, undefined or empty id asks for the migration without naming one, which keeps an empty
 * last segment out of the path.
 */
export const getFundingMigration = (id?: string | null, options?: RequestOptions) =>
  get(
    id ? path`/api/agg/funding/migration/${id}` : path`/api/agg/funding/migration`,
    readMigration,
    options,
  );
export const previewFundingMigration = (options?: RequestOptions) =>
  post(path`/api/agg/funding/migration/preview`, readMigrationPreview, {}, options);
/**
 * The idempotency key is part of the body here and isn't made by this function, so a caller
 * repeating a confirmation has to supply the same key and previewId again.
 */
export const confirmFundingMigration = (
  body: { previewId: string; idempotencyKey: string },
  options?: RequestOptions,
) => post(path`/api/agg/funding/migration/confirm`, readMigration, body, options);
export const checkFundingMigration = (migrationId: string, options?: RequestOptions) =>
  post(path`/api/agg/funding/migration/${migrationId}/check`, readMigration, {}, options);
export const cancelFundingMigration = (migrationId: string, options?: RequestOptions) =>
  post(path`/api/agg/funding/migration/${migrationId}/cancel`, readMigration, {}, options);
