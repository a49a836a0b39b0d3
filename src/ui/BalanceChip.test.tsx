/*
 * Checks what `useLiveBalance` makes of the account's balance: the text to show and the sentences
 * to speak for a remembered or an aged figure. The wallet hook is mocked, and each row supplies
 * only the fields that matter to it.
 */
import { renderHook } from '@testing-library/react-native';
import { useAccountBalance } from '../wallet/useAccountBalance';
import { useLiveBalance } from './BalanceChip';

jest.mock('../wallet/useAccountBalance', () => ({ useAccountBalance: jest.fn() }));

const lastKnown = { totalUsd: 12.5, asOf: 0, label: 'Updated 5 min ago' };
const aged = { asOf: 0, label: 'Updated 3 min ago' };

test.each([
  ['nothing known', {}, { text: '—', stale: null, aged: null }],
  ['an empty account', { totalUsd: 0 }, { text: '0.00', stale: null, aged: null }],
  ['a live figure beside an old one', { totalUsd: 7, lastKnown }, { text: '7.00', stale: null }],
  [
    'an old figure while reading',
    { lastKnown, aged, loading: true },
    {
      text: '12.50',
      stale: 'Last known balance 12.50. Updated 5 min ago. Updating.',
      aged: null,
    },
  ],
  [
    'an aged figure',
    { totalUsd: 1234.5, aged },
    { text: '1,234.50', stale: null, aged: 'Balance 1,234.50. Updated 3 min ago.' },
  ],
])('%s', (_, balance, expected) => {
  // The row's fields are spread last, over an account of which nothing is known.
  jest.mocked(useAccountBalance).mockReturnValue({
    totalUsd: null,
    lastKnown: null,
    aged: null,
    loading: false,
    ...balance,
  } as never);
  const { result } = renderHook(useLiveBalance);
  // Only the fields a row names are compared, so the third row leaves `aged` open.
  expect(result.current).toMatchObject(expected);
});
