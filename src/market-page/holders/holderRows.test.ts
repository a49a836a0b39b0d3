/*
 * Checks how holder records become rows and a summary: rounding and units of profits, merging of
 * addresses, ladders of several markets, blocked people, the viewer's own row and notes. The
 * helpers below build small records, and most cases feed the result of holdersOf into assertions
 * or on into holdersFor.
 */
import { testHolding } from '../../markets/testHolding';
import type { MarketHolder, MarketNote } from '../../server/records/markets';
import { holderPnl, holdersFor, holdersOf, tradersSummary, withNotes } from './holderRows';

/**
 * With a userId the holder has an account whose handle is that same id, so expected names can be
 * read off the call; without one it is a bare address.
 */
const holder = (address: string, sharesUsd: number | null, userId?: string): MarketHolder => ({
  address,
  sharesUsd,
  ...(userId && { murn: { userId, handle: userId } }),
});
const reason = () => '';

// The visible amount is shortened from a thousand up, while the label keeps it in full. In the
// last case the dollars round to zero and lose their sign, but the percentage keeps its own.
test.each([
  [12.5, undefined, '+$12.50', 'Unrealized P&L: +$12.50'],
  [-1234.5, -3, '-$1.2K', 'Unrealized P&L: -$1,234.50 (-3.00%)'],
  [2_500_000, undefined, '+$2.5M', 'Unrealized P&L: +$2,500,000.00'],
  [3e9, undefined, '+$3B', 'Unrealized P&L: +$3,000,000,000.00'],
  [-0.004, -0.004, '$0.00', 'Unrealized P&L: $0.00 (-0.00%)'],
])('a profit of %p', (dollars, percent, usd, accessibilityLabel) => {
  expect(holderPnl(dollars, percent)).toMatchObject({ usd, accessibilityLabel });
  expect(holderPnl(null, percent)).toBeUndefined();
});

test('someone who holds two outcomes is one trader', () => {
  // The first and last addresses differ only in case, so they merge and the stake of 9 wins. The
  // holder without a value still counts, which leaves one other.
  const holders = [holder('0xAB', 5), holder('0xcd', null), holder('0xab', 9, 'mira')];
  expect(tradersSummary(holders)).toMatchObject({ lead: 'mira', others: 1, totalKnown: false });
  expect(tradersSummary(holders, 40)).toMatchObject({ others: 39, totalKnown: true });
  expect(tradersSummary([], 40)).toBeUndefined();
});

/**
 * The empty side comes first, so code that simply took the first outcome would find nobody.
 */
const reply = (outcomeName: string, ...holders: MarketHolder[]) => ({
  outcomes: [
    { outcomeName: 'No', holders: [] },
    { outcomeName, holders },
  ],
  totalHolders: 7,
});

test('a rung lists who holds its Yes side', () => {
  const rows = [
    { id: '0xA', name: '$1' },
    { id: '0xB', name: '$2' },
  ];
  // Replies are keyed in lower case though the row's id is not. The second rung has no reply and
  // gets no list at all.
  const replies = new Map([['0xa', reply('yes', holder('0x12345678', 5))]]);
  const { byOutcome, traders } = holdersOf(replies, '0xE', rows);
  expect([...byOutcome.keys()]).toEqual(['0xa']);
  expect(byOutcome.get('0xa')?.[0]).toMatchObject({
    name: '0x1234…5678',
    rank: 1,
    valueUsd: '$5.00',
  });
  // The reply does carry a total of 7, but a ladder ignores it.
  expect(traders?.totalKnown).toBe(false);
  expect(
    holdersOf(new Map([['0xe', reply('Up', holder('0x1', 5))]]), '0xE', []).traders?.others,
  ).toBe(6);
});

test('somebody blocked is not among the holders, and the others keep their ranks', () => {
  const replies = new Map([
    ['0xe', reply('Yes', holder('0x1', 9, 'troll'), holder('0x2', 5, 'mira'))],
  ]);
  // The blocked holder is dropped from the list and the lead, yet the total of 7 still counts
  // everybody.
  const { byOutcome, traders } = holdersOf(replies, '0xE', [], (userId) => userId === 'troll');
  expect(byOutcome.get('yes')).toMatchObject([{ name: 'mira', rank: 2 }]);
  expect(traders).toMatchObject({ lead: 'mira', others: 6 });
});

test('the viewer is in the list once, as "You"', () => {
  const { byOutcome } = holdersOf(
    new Map([['0xe', reply('Yes', holder('0x1', 5, 'mira'))]]),
    '0xE',
    [],
  );
  const seen = (userId: string, name = 'Yes', position = testHolding({ kalshi: 10 })) =>
    holdersFor(name, byOutcome, { userId, position }, reason);
  // Already listed, the viewer is renamed in place and keeps the rank.
  expect(seen('mira')).toMatchObject([{ name: 'You', rank: 1 }]);
  expect(seen('theo', 'No')).toEqual([]);
  // A holding at another venue brings its own profit text, with one decimal here instead of two.
  expect(seen('theo')).toMatchObject([
    {
      name: 'You',
      rank: null,
      murnOnly: true,
      detail: 'Holds Yes on Kalshi',
      pnl: { usd: '+$1.00', pct: '+25.0%' },
    },
    { name: 'mira' },
  ]);
  // A holding at the ranking's own venue is not confined to the second tab.
  const [own] = seen('theo', 'Yes', testHolding({ polymarket: 10 }));
  expect(own).toMatchObject({ valueUsd: '$5.00', pnl: { usd: '+$1.00', pct: '+25.00%' } });
  expect(own?.murnOnly).toBeUndefined();
});

test('the viewer holds the Yes side of one rung, whatever name others share with it', () => {
  const rowsFor = (id: string, outcome: string) => {
    const position = testHolding({ kalshi: 10 }, { conditionId: '0xa', outcome });
    return holdersFor('Smith', new Map(), { userId: 'theo', position }, reason, id).length;
  };
  // The ids match whatever their case; the No side and the other rung add no row.
  expect([rowsFor('0xA', 'Yes'), rowsFor('0xA', 'No'), rowsFor('0xB', 'Yes')]).toEqual([1, 0, 0]);
});

test('a note is never put into the mouth of someone with its author’s name', () => {
  const notes: MarketNote[] = [
    {
      post: {
        id: 'n',
        userId: 'mira',
        body: 'Rain!',
        likeCount: 0,
        commentCount: 0,
        likedByViewer: false,
        createdAt: '',
      },
      author: { handle: 'mira' },
    },
  ];
  const opened = jest.fn();
  // The outsider shares the author's name, but has a wallet address for a seed and no account.
  const outsider = { name: 'mira', avatarSeed: '0x1', isMurn: false };
  const author = { name: 'mira', avatarSeed: 'mira', isMurn: true };
  const [first, second] = withNotes([outsider, author], notes, opened);
  expect(first?.note).toBeUndefined();
  expect(second?.note).toBe('Rain!');
  second?.onOpenNote?.();
  expect(opened).toHaveBeenCalledWith('n');
});
