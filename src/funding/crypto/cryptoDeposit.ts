/*
 * Holds the state of one crypto deposit and the operations that change it, apart from any UI.
 * Addresses are loaded first; network and coin are then picked from them, and openDeposit settles
 * on either the account's own address or a one-time relay address, which followRelay and leaveWait
 * track until it is spent. Slow answers are guarded by tokens and flags, so that one which comes
 * too late changes nothing. The functions at the end derive networks, options and the default coin
 * from the state, so these are never stored twice.
 */
import { fieldsOf, isRecord } from '../../lib/record';
import { createState } from '../../lib/state';
import { toAtomic } from '../../money/atomic';
import { isDecimal, normalizeDecimalInput } from '../../money/decimalInput';
import type {
  createRelayAddress,
  getAggDepositAddresses,
  getDepositAddresses,
  getRelayAssets,
  getRelayIntents,
} from '../../server/endpoints/funding';
import type { RelayIntent } from '../../server/records/funding';
import type { FundingAuthority } from '../fundingAuthority';
import { aggFundingAddresses, type DepositAddresses } from './depositAddresses';
import {
  type CurrencyOption,
  currencyOptions,
  defaultAggCurrency,
  depositNetworks,
  isSpent,
  type RelayAssets,
  type RelayStatus,
  relayChainId,
} from './networks';

export type CryptoSetup = {
  /** The server's time, which the deposits carry. */
  now: () => number;
  getAggDepositAddresses: typeof getAggDepositAddresses;
  getDepositAddresses: typeof getDepositAddresses;
  getRelayAssets: typeof getRelayAssets;
  createRelayAddress: typeof createRelayAddress;
  getRelayIntents: typeof getRelayIntents;
};

export type CryptoState = {
  addresses: DepositAddresses | null;
  addressError: string | null;
  networkKey: string;
  /** Empty until one is chosen. */
  currency: string;
  amount: string;
  /**
   * Filed by network key. A missing key means that the network has not been read yet.
   */
  relayAssets: Readonly<Record<string, RelayAssets>>;
  /**
   * Null stands for the account's own address, which can be used repeatedly; an intent is for one
   * transfer.
   */
  intent: RelayIntent | null;
  relayStatus: RelayStatus | null;
  relayError: string | null;
  busy: boolean;
  /** When the wait for the money began. */
  openedAt: number;
};

type Account = { userId: string; legacy: boolean };
type Gate = Pick<FundingAuthority, 'captureFunding' | 'requireFunding'>;

const RELAY_POLL_MS = 6_000;
const NO_ADDRESS = 'We couldn’t load your receiving address. Please try again.';
/**
 * Spread in wherever the coin or network changes, so that no one-time address outlives the coin it
 * was made for. The amount is not part of it and survives such a change.
 */
const NO_CHOICE = { currency: '', intent: null, relayStatus: null, relayError: null };

/** What one visit knows of a crypto deposit: where to, in what, and since when. */
export function createCryptoDeposit(networkKey: string, setup: CryptoSetup) {
  const state = createState<CryptoState>({
    ...NO_CHOICE,
    addresses: null,
    addressError: null,
    networkKey,
    amount: '',
    relayAssets: {},
    busy: false,
    openedAt: 0,
  });
  // The token of the opening under way, compared by reference; null when there is none.
  let request: object | null = null;
  /** Whether the older money system owned the account at the last look. */
  let legacyOwner: boolean | null = null;

  const readAddresses = async ({ userId, legacy }: Account): Promise<DepositAddresses> =>
    legacy
      ? setup.getDepositAddresses(userId)
      : aggFundingAddresses(userId, await setup.getAggDepositAddresses());

  /** A choice made for one network must never be shown on another. */
  function pickNetwork(key: string): void {
    // Ignored while busy, because openDeposit has already read the network and the option it is
    // working with.
    if (!state.get().busy) state.set({ ...NO_CHOICE, networkKey: key });
  }

  // Nothing is aborted here. The running openDeposit finds its token gone after its next await,
  // drops the answer and returns false.
  function cancelRequest(): void {
    request = null;
    state.set({ busy: false });
  }

  async function openDeposit(
    gate: Gate,
    { userId, legacy }: { userId: string | null; legacy: boolean },
  ): Promise<boolean> {
    const { busy, amount } = state.get();
    const network = chosenNetwork(state.get());
    const option = chosenOption(state.get(), legacy);
    // Captured before the first await, so the check belongs to the authority at the moment of the
    // press and not to a later one.
    const check = gate.captureFunding();
    if (busy || !network || !check()) return false;
    if (option?.rail === 'relay' && !isDecimal(amount)) return false;
    const own = {};
    request = own;
    const isLive = () => request === own && check();
    state.set({ busy: true, relayError: null });
    try {
      const allowed = await gate.requireFunding();
      // Asked again after each wait, since the request may have been cancelled or the authority
      // changed in the meantime.
      if (!allowed || !isLive()) return false;
      // Turns a default into a stored choice, so that later steps can name the coin.
      state.set({ currency: currencyToSend(state.get(), legacy) });
      // No option, or one without an asset, means the account's own address. Clearing the intent
      // keeps an earlier one-time address from being shown in its place.
      if (!option?.asset) {
        state.set({ intent: null, relayStatus: null, openedAt: setup.now() });
        return true;
      }
      const intent = await relayIntent(option, userId, network.key);
      if (!intent || !isLive()) return false;
      state.set({ intent, relayStatus: null, openedAt: setup.now() });
      return true;
    } catch (error) {
      if (isLive()) state.set({ relayError: relayFailure(error, option?.display ?? '') });
      return false;
    } finally {
      // Only the owner of the token may end busy. After a cancel and a new opening, the older call
      // finishing late would otherwise unlock the newer one.
      if (request === own) cancelRequest();
    }
  }

  async function relayIntent(
    { asset, display }: CurrencyOption,
    userId: string | null,
    key: string,
  ): Promise<RelayIntent | null> {
    const chainId = relayChainId(key);
    if (!userId || chainId === undefined || !asset) return null;
    // editAmount ignores input while busy, so typing can't alter the amount between the press and
    // this conversion.
    const amountAtomic = toAtomic(state.get().amount, asset.decimals);
    if (amountAtomic === null) {
      state.set({ relayError: `Enter how much ${display} you will send.` });
      return null;
    }
    const { intent } = await setup.createRelayAddress(userId, {
      originChainId: chainId,
      originCurrency: asset.address,
      amountAtomic,
    });
    return intent;
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    pickNetwork,
    openDeposit,
    cancelRequest,

    /** Reads the addresses anew; `onMoved` hears when what was chosen is no longer offered. */
    loadAddresses(account: Account, onMoved: () => void): () => void {
      let isLive = true;
      // Returns a patch instead of writing it, so that the reset and the new addresses reach
      // subscribers in one update. onMoved is called only if a coin was chosen, and before the
      // state changes.
      const forget = (networkKey: string): Partial<CryptoState> => {
        if (state.get().currency) onMoved();
        return { ...NO_CHOICE, networkKey };
      };
      // The first look has nothing to compare with, so null doesn't count as a change of hands.
      const changedHands = legacyOwner !== null && legacyOwner !== account.legacy;
      legacyOwner = account.legacy;
      // The old addresses go at once, so that they aren't on show while those of the account just
      // given are being read.
      state.set({
        ...(changedHands && forget(state.get().networkKey)),
        addresses: null,
        addressError: null,
      });
      readAddresses(account).then(
        (addresses) => {
          if (!isLive) return;
          const networks = depositNetworks(addresses);
          // Built on the state as it is now and not as it was when the reading began, since a
          // network may have been picked meanwhile.
          const next = { ...state.get(), addresses };
          // Keeps the chosen network if it is still there, else takes the first one offered, else
          // 'ethereum'. With polygon chosen and only ethereum in the answer, the key becomes
          // 'ethereum'.
          const { key = 'ethereum' } = chosenNetwork(next) ?? networks[0] ?? {};
          state.set({
            ...(!isChoiceOffered(next, account.legacy) && forget(key)),
            addresses,
            addressError: networks.length > 0 ? null : NO_ADDRESS,
          });
        },
        () => {
          if (isLive) state.set({ addressError: NO_ADDRESS });
        },
      );
      return () => {
        isLive = false;
      };
    },

    /** Which other coins the chosen network takes, once for each network. */
    async loadRelayAssets(userId: string, key: string): Promise<void> {
      const chainId = relayChainId(key);
      if (chainId === undefined || state.get().relayAssets[key]) return;
      // A failure becomes an unavailable entry and is stored like an answer, so this network is
      // not asked again during the visit.
      const found = await setup
        .getRelayAssets(userId, chainId)
        .catch(() => ({ available: false, assets: [] }));
      // The map is read again after the await, so that two networks loading side by side don't
      // overwrite each other's entry.
      state.set({ relayAssets: { ...state.get().relayAssets, [key]: found } });
    },

    /** Follows the conversion of what was sent to a one-time address. */
    followRelay(userId: string, requestId: string): () => void {
      let isLive = true;
      const read = async () => {
        const { intents } = await setup.getRelayIntents(userId, 10);
        const status = intents.find((intent) => intent.requestId === requestId)?.live?.status;
        // An answer without a status for this intent keeps the last known one, as does a failed
        // read; the next tick simply looks again.
        if (isLive && status) state.set({ relayStatus: status });
      };
      const look = () => void read().catch(() => undefined);
      look();
      const timer = setInterval(look, RELAY_POLL_MS);
      return () => {
        isLive = false;
        clearInterval(timer);
      };
    },

    pickCurrency({ symbol, disabled }: CurrencyOption) {
      if (disabled || state.get().busy) return;
      state.set({ ...NO_CHOICE, currency: symbol });
    },
    editAmount(text: string) {
      if (!state.get().busy) state.set({ amount: normalizeDecimalInput(text.trim()) });
    },
    /** Whether more may be sent to the address at hand, for which a new wait then begins. */
    leaveWait(hasArrived: boolean): boolean {
      // The server may still be silent about a conversion whose money is there.
      if (state.get().intent && hasArrived) state.set({ relayStatus: 'success' });
      // Once the address is spent, openedAt stays as it was and the caller has to open a new
      // deposit.
      if (isSpent(state.get())) return false;
      state.set({ openedAt: setup.now() });
      return true;
    },
    startAfresh: () => state.set({ ...NO_CHOICE, amount: '' }),
    readAddresses,
  };
}

export const chosenNetwork = ({ addresses, networkKey }: CryptoState) =>
  depositNetworks(addresses).find(({ key }) => key === networkKey);

export const offeredCurrencies = (state: CryptoState, legacy: boolean): CurrencyOption[] =>
  currencyOptions({
    legacy,
    networkKey: state.networkKey,
    network: chosenNetwork(state),
    relay: state.relayAssets[state.networkKey],
  });

/**
 * Searches for the stored currency and not for the default, so a coin that nobody picked doesn't
 * lead to the relay.
 */
export const chosenOption = (state: CryptoState, legacy: boolean): CurrencyOption | undefined =>
  offeredCurrencies(state, legacy).find(({ symbol }) => symbol === state.currency);

/** A coin that is taken needn't be one of those to choose from. */
function isChoiceOffered(state: CryptoState, legacy: boolean): boolean {
  const network = chosenNetwork(state);
  if (!network) return false;
  const isTaken = network.assets.some(({ symbol }) => symbol === state.currency);
  // No coin chosen is fine as long as the network is there, because the default then applies.
  return !state.currency || isTaken || chosenOption(state, legacy) !== undefined;
}

/** What goes on its way as long as nothing else is chosen. */
export function currencyToSend(state: CryptoState, legacy: boolean): string {
  const assets = chosenNetwork(state)?.assets ?? [];
  // A legacy account sends the first asset of its network, or USDC when there is none: with mUSD
  // listed before USDC the default is mUSD. Other accounts leave the choice to defaultAggCurrency.
  return state.currency || (legacy ? (assets[0]?.symbol ?? 'USDC') : defaultAggCurrency(assets));
}

/**
 * Two codes have sentences of their own; for the rest the server's detail comes before the error's
 * message, and a fixed text comes last. AMOUNT_TOO_SMALL without a detail ends in 'try a larger
 * amount'.
 */
function relayFailure(error: unknown, symbol: string): string {
  const { code, details, message } = fieldsOf(error);
  const told = isRecord(details) ? details.detail : null;
  const detail = typeof told === 'string' && told !== '' ? told : null;
  if (code === 'AMOUNT_TOO_SMALL') {
    return `That is too small to convert — ${detail ?? 'try a larger amount'}.`;
  }
  if (code === 'RELAY_KEY_REQUIRED') {
    return `${symbol} deposits are not enabled yet. Send USDC instead.`;
  }
  return detail || (typeof message === 'string' && message) || 'Could not get a deposit address.';
}
