/*
 * Runs the deposit state against mocked endpoints and follows it from the choice of a coin to a
 * spent address. Each test starts from open(), which has already loaded a legacy account's
 * addresses and the relay coins of polygon. The first tests cover opening and the life of a
 * one-time address; the later ones reload the addresses and check whether the choice survives and
 * whether onMoved is called. Timing rests on setImmediate, so the mocked promises must settle
 * without real delays.
 */
import { ApiError } from '../../server/apiError';
import { createCryptoDeposit } from './cryptoDeposit';

/**
 * Both stages of the gate pass, so a false from openDeposit comes from the deposit's own rules.
 */
const GATE = { captureFunding: () => () => true, requireFunding: async () => true };
const LEGACY = { userId: 'u1', legacy: true };

/**
 * Each chain gets chainId 1 whatever its name. The relay request further down still carries 137
 * for polygon, because its chain id is derived from the network key.
 */
const evm = (...chains: string[]) => ({
  userId: 'u1',
  evm: {
    address: '0xown',
    chains: chains.map((chain) => ({
      chain,
      chainId: 1,
      assets: [{ symbol: 'USDC', address: '0x1', decimals: 6 }],
    })),
  },
  solana: null,
  polymarketDepositWallet: null,
});

const INTENT = {
  requestId: 'r1',
  depositAddress: '0xonce',
  amountInFormatted: '40',
  originSymbol: 'POL',
  createdAt: '2026-05-01T12:00:00Z',
};

async function open() {
  const calls = {
    // A fixed clock, which makes openedAt exactly 7 after an opening.
    now: () => 7,
    getDepositAddresses: jest.fn(async () => evm('polygon', 'ethereum')),
    getAggDepositAddresses: jest.fn(async () => ({
      ready: true,
      evmAddress: `0x${'a'.repeat(40)}`,
      svmAddress: 'E'.repeat(40),
      supportedChains: [
        {
          chainId: 137,
          name: 'Polygon',
          withdrawalSupported: true,
          tokens: [{ symbol: 'USDC', address: `0x${'b'.repeat(40)}` }],
        },
      ],
    })),
    getRelayAssets: jest.fn(async () => ({
      available: true,
      assets: [{ symbol: 'POL', address: '0x0', decimals: 18, native: true }],
    })),
    createRelayAddress: jest.fn(async () => ({ intent: INTENT })),
    getRelayIntents: jest.fn(async () => ({ intents: [] })),
  };
  const deposit = createCryptoDeposit('polygon', calls);
  const load = async (legacy = true) => {
    const moved = jest.fn();
    deposit.loadAddresses({ userId: 'u1', legacy }, moved);
    // loadAddresses returns before its answer is in; one turn of the event loop lets the mocked
    // promises settle before moved is examined.
    await new Promise((resolve) => setImmediate(resolve));
    return moved;
  };
  await load();
  await deposit.loadRelayAssets('u1', 'polygon');
  const pickPol = () =>
    deposit.pickCurrency({ symbol: 'POL', display: 'POL', rail: 'relay', disabled: false });
  return { deposit, calls, load, pickPol };
}

test('without a choice USDC goes to the account’s own address', async () => {
  const { deposit, calls } = await open();
  expect(await deposit.openDeposit(GATE, LEGACY)).toBe(true);
  expect(deposit.get()).toMatchObject({ currency: 'USDC', intent: null, openedAt: 7, busy: false });
  expect(calls.createRelayAddress).not.toHaveBeenCalled();
});

test('another coin gets a converting address for its amount, or the reason why not', async () => {
  const { deposit, calls, pickPol } = await open();
  pickPol();
  expect(await deposit.openDeposit(GATE, LEGACY)).toBe(false);
  expect(deposit.get().relayError).toBe('Enter how much POL you will send.');

  deposit.editAmount('40,5');
  calls.createRelayAddress.mockRejectedValueOnce(new ApiError(400, 'AMOUNT_TOO_SMALL', ''));
  expect(await deposit.openDeposit(GATE, LEGACY)).toBe(false);
  expect(deposit.get().relayError).toBe('That is too small to convert — try a larger amount.');

  // The rejection was for one call only. Coin and amount survived the failure, so the same opening
  // now succeeds without being entered again.
  expect(await deposit.openDeposit(GATE, LEGACY)).toBe(true);
  // '40,5' is normalised to 40.5, and with the coin's 18 decimals that is 405 followed by 17
  // zeros.
  expect(calls.createRelayAddress).toHaveBeenLastCalledWith('u1', {
    originChainId: 137,
    originCurrency: '0x0',
    amountAtomic: '40500000000000000000',
  });
  expect(deposit.get()).toMatchObject({ intent: INTENT, relayError: null });
});

test('a one-time address is used up by its money, however that is learned', async () => {
  const { deposit, calls, pickPol } = await open();
  await deposit.openDeposit(GATE, LEGACY);
  // Without an intent the address is the account's own, and money arriving there doesn't use it
  // up.
  expect(deposit.leaveWait(true)).toBe(true);

  pickPol();
  deposit.editAmount('40');
  await deposit.openDeposit(GATE, LEGACY);
  expect(deposit.leaveWait(false)).toBe(true);
  // Arrival marks the intent's relayStatus as 'success', which makes the one-time address spent.
  expect(deposit.leaveWait(true)).toBe(false);

  // A new opening sets relayStatus back to null, so the address counts as unused although the mock
  // returns the same intent.
  await deposit.openDeposit(GATE, LEGACY);
  // The first look happens at once, so a single turn is enough; stopping then clears the interval
  // before its first tick.
  const follow = async (status: string) => {
    const intents = [{ ...INTENT, live: { status } }];
    calls.getRelayIntents.mockResolvedValue({ intents } as never);
    const stop = deposit.followRelay('u1', INTENT.requestId);
    await new Promise((resolve) => setImmediate(resolve));
    stop();
  };
  await follow('pending');
  expect(deposit.get().relayStatus).toBe('pending');
  expect(deposit.leaveWait(false)).toBe(true);
  await follow('refund');
  // The next step asks anew, and must not offer the address until the answer is there.
  deposit.followRelay('u1', INTENT.requestId)();
  expect(deposit.leaveWait(false)).toBe(false);
  deposit.startAfresh();
  expect(deposit.get()).toMatchObject({ currency: '', amount: '', intent: null });
});

test('a network that is gone takes the coin and the address chosen for it along', async () => {
  const { deposit, calls, load, pickPol } = await open();
  pickPol();
  deposit.editAmount('40');
  await deposit.openDeposit(GATE, LEGACY);
  calls.getDepositAddresses.mockResolvedValueOnce(evm('ethereum'));
  // POL was chosen for polygon, which the new answer lacks, so onMoved is called once and the
  // first network left takes over.
  expect(await load()).toHaveBeenCalledTimes(1);
  expect(deposit.get()).toMatchObject({ networkKey: 'ethereum', currency: '', intent: null });
});

test('so does an account that changed hands', async () => {
  const { deposit, load, pickPol } = await open();
  pickPol();
  // POL is not among polygon's own assets but is still offered through the relay, so reloading for
  // the same owner keeps it.
  expect(await load()).not.toHaveBeenCalled();
  expect(deposit.get().currency).toBe('POL');
  expect(await load(false)).toHaveBeenCalledTimes(1);
  expect(deposit.get()).toMatchObject({ networkKey: 'polygon', currency: '' });
});

test('and a coin that the network takes no more', async () => {
  const { deposit, load } = await open();
  // This changes the owner while no coin is chosen. The load after the pick is then for the same
  // owner, and only the missing USDT can move the choice.
  await load(false);
  deposit.pickCurrency({ symbol: 'USDT', display: 'USDT', rail: 'direct', disabled: false });
  expect(await load(false)).toHaveBeenCalledTimes(1);
  expect(deposit.get()).toMatchObject({ networkKey: 'polygon', currency: '' });
});

test('a coin that is taken without being on offer stays', async () => {
  const { deposit, calls, load } = await open();
  const addresses = evm('polygon');
  for (const { assets } of addresses.evm.chains) {
    // Placed first, mUSD becomes the legacy default, which openDeposit stores as the currency
    // although nobody picked it.
    assets.unshift({ symbol: 'mUSD', address: '0x2', decimals: 6 });
  }
  calls.getDepositAddresses.mockResolvedValue(addresses);
  await load();
  await deposit.openDeposit(GATE, LEGACY);
  expect(await load()).not.toHaveBeenCalled();
  expect(deposit.get().currency).toBe('mUSD');
});
