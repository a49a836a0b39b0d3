/*
 * Runs the funding readers over replies that leave things out and checks what remains of them.
 * Every row gives a title, a reader, the reply as sent and what must be kept, with null standing
 * for a reply that must be refused. The rows set optional gaps, which are filled or dropped,
 * against a missing required field, which fails the whole read.
 */
import type { Reader } from '../../lib/reader';
import {
  readAggDepositAddresses,
  readDepositAddresses,
  readRelayAddress,
  readRelayIntents,
} from './funding';

const usdc = { symbol: 'USDC', address: '0x1' };
const polygon = { chainId: 137, name: 'Polygon', tokens: [usdc] };
const intent = { requestId: 'r1', depositAddress: '0xonce', originSymbol: 'POL' };

test.each<[string, Reader<unknown>, object, object | null]>([
  [
    'networks without an id, a name or tokens stay beside the others',
    readAggDepositAddresses,
    { ready: true, supportedChains: [{ name: 'A' }, { chainId: 5 }, polygon] },
    { supportedChains: [{ name: 'A' }, { chainId: 5 }, polygon] },
  ],
  [
    'a coin needs no more than its symbol',
    readDepositAddresses,
    {
      evm: { address: '0xown', chains: [{ chain: 'base', assets: [{ symbol: 'USDC' }, {}] }] },
      solana: { address: 'So1', assets: [{ symbol: 'USDC', mint: 'EPj' }] },
    },
    {
      evm: { chains: [{ chain: 'base', assets: [{ symbol: 'USDC' }] }] },
      solana: { assets: [{ symbol: 'USDC', mint: 'EPj' }] },
    },
  ],
  [
    'a one-time address does without its amount, its time and a word that the app knows',
    readRelayAddress,
    { intent: { ...intent, live: { status: 'waiting' } } },
    { intent: { ...intent, live: undefined } },
  ],
  [
    'but not without the coin to send',
    readRelayAddress,
    { intent: { ...intent, originSymbol: null } },
    null,
  ],
  [
    'a listed conversion tells its progress alone',
    readRelayIntents,
    { intents: [{ requestId: 'r1', live: { status: 'success' } }] },
    { intents: [{ requestId: 'r1', live: { status: 'success' } }] },
  ],
])('%s', (_, read, sent, kept) => {
  // Arrays have to match in length too, so the empty coin `{}` in the second row must really be
  // gone, while other fields may be left out of `kept`.
  if (kept) expect(read(sent)).toMatchObject(kept);
  else expect(() => read(sent)).toThrow();
});
