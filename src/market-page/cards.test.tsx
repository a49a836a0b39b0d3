/*
 * Renders the cards of a market's page and checks what they say and do: the list of holders, the
 * lines of a match, the outcome card, the bubble of a pick and a note. Buttons are mostly found by
 * their visible text, and results are read from the text that is drawn or from the arguments of a
 * mock callback.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { ComponentProps } from 'react';
import { type ModerationSlot, ModerationSlotProvider } from '../people/moderationSlot';
import { myPickBubble } from './hero/PickBubble';
import type { HolderRow } from './holders/HolderLine';
import { TopHolders } from './holders/TopHolders';
import { NoteCard } from './notes/NoteCard';
import { OutcomeCard } from './OutcomeCard';
import { SportLines } from './sports/SportLines';

// Jest's transform lifts this call above the imports, so the cards load with motion already
// reduced and the tests don't wait for animations.
jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => true }));

/**
 * getByText throws when the label is missing or stands there twice, so each press also proves that
 * there is exactly one.
 */
const press = (label: string) => fireEvent.press(screen.getByText(label));
const shows = (text: string | RegExp) => screen.queryByText(text) !== null;

describe('top holders', () => {
  const ana: HolderRow = { name: 'ana', isMurn: false };
  // A holder marked murnOnly is left out of the first list and appears only under "On Murn".
  const you: HolderRow = { name: 'You', isMurn: true, murnOnly: true };

  // Both statuses are tried with and without holders. With some, the list stays beside its notice;
  // with none, the notice must not be joined by "No holders yet", which would claim an answer that
  // hasn't come.
  test.each([
    ['loading', [ana], 'Refreshing top holders…'],
    ['loading', [], 'Loading top holders…'],
    ['unavailable', [ana], 'Couldn’t refresh top holders. Showing recent holders.'],
    ['unavailable', [], 'Top holders are temporarily unavailable.'],
  ] as const)('%s with %j', (status, holders, text) => {
    render(<TopHolders holders={holders} status={status} />);
    expect(shows(text)).toBe(true);
    expect(shows('ana')).toBe(holders.length > 0);
    expect(shows('No holders yet')).toBe(false);
  });

  test('those with an account are a list of their own', () => {
    const { rerender } = render(<TopHolders holders={[ana, you]} />);
    expect([shows('ana'), shows('You')]).toEqual([true, false]);
    press('On Murn');
    expect([shows('ana'), shows('You'), shows('1')]).toEqual([false, true, true]);
    // The chosen list outlasts the new holders: the text for an empty "On Murn" shows without
    // another press.
    rerender(<TopHolders holders={[ana]} />);
    expect(shows('No Murn profiles in these top holders')).toBe(true);
  });
});

test('a list of lines unfolds, and offers to sell what is held', () => {
  const onBuy = jest.fn();
  const onSell = jest.fn();
  const figures = { context: '', percent: '42%', volume: '', yesPrice: '42¢', noPrice: '59¢' };
  const lines = ['Celtics', 'Lakers'].map((title) => ({ id: title, title, ...figures }));
  // Holds the No side of the line that the fold hides at first, so "Sell position" can't be found
  // until the list is unfolded.
  const held = ({ id }: { id?: string }) =>
    id === 'Lakers' ? { side: 'no' as const, onSell } : undefined;
  render(<SportLines lines={lines} foldAt={1} onBuy={onBuy} held={held} />);
  fireEvent.press(screen.getByText(/^Buy No/));
  expect(onBuy).toHaveBeenLastCalledWith(lines[0], 'no');
  expect(shows('Sell position')).toBe(false);
  press('Show more (1)');
  press('Sell position');
  expect(onSell).toHaveBeenCalledTimes(1);
  // A held line words its button "Buy more", and the callback gets that line with the side that is
  // held.
  fireEvent.press(screen.getByText(/^Buy more No/));
  expect(onBuy).toHaveBeenLastCalledWith(lines[1], 'no');
});

describe('an outcome card', () => {
  const props = { name: 'Lakers', percent: '42%', yesPrice: '42¢', noPrice: '59¢' };

  test('asks for its holders each time it opens, even between two draws', () => {
    const onExpand = jest.fn();
    render(<OutcomeCard {...props} holdersStatus="loading" onExpand={onExpand} />);
    // Taken while the card is closed and kept for later, because an open card would no longer
    // match this query.
    const top = screen.getByRole('button', { expanded: false });
    press('Lakers');
    expect(shows('Loading top holders…')).toBe(true);
    // Both presses land before the next draw: the first closes the card and the second opens it,
    // which takes the count from one to two. If the second press went by the state last drawn, it
    // would close the card again and the count would stay at one.
    act(() => {
      fireEvent.press(top);
      fireEvent.press(top);
    });
    expect(onExpand).toHaveBeenCalledTimes(2);
  });

  test('opens when told to, without asking', () => {
    const onExpand = jest.fn();
    const card = (open: boolean) => (
      <OutcomeCard {...props} holdersStatus="ready" onExpand={onExpand} defaultExpanded={open} />
    );
    const { rerender } = render(card(false));
    expect(shows('Top holders')).toBe(false);
    // Turning the prop on opens a card that is already mounted; turning it off again doesn't close
    // it.
    rerender(card(true));
    rerender(card(false));
    expect(shows('Top holders')).toBe(true);
    expect(onExpand).not.toHaveBeenCalled();
  });

  // Each row gives the changed props, the label to press and the arguments that onBuy must get.
  // With a buySide the only price is yesPrice, even for "no": the button says 42¢, not 59¢, and
  // still passes on "no".
  test.each<[string, Partial<ComponentProps<typeof OutcomeCard>>, string, string[]]>([
    ['both sides', {}, 'Buy No 59¢', ['no']],
    ['sides with names', { sideNames: { yes: 'Over', no: 'Under' } }, 'Buy Over 42¢', ['yes']],
    ['one side', { buySide: 'no' }, 'Buy Lakers 42¢', ['no']],
    ['a held side', { owned: true, buySide: 'no' }, 'Buy more 42¢', ['no']],
  ])('buys: %s', (_, change, label, bought) => {
    const onBuy = jest.fn();
    render(<OutcomeCard {...props} {...change} onBuy={onBuy} />);
    press(label);
    expect(onBuy).toHaveBeenCalledWith(...bought);
  });

  test('"No" stands first; what can’t be bought has no such buttons', () => {
    const card = (change: object) => <OutcomeCard {...props} {...change} />;
    // The first child of each match is its wording without the price, in the order in which the
    // buttons stand.
    const offers = () => screen.queryAllByText(/^Buy/).map(({ props }) => props.children[0]);
    const { rerender } = render(card({}));
    expect(offers()).toEqual(['Buy No', 'Buy Yes']);
    rerender(card({ unbuyable: true }));
    expect(offers()).toEqual([]);
    // Holding a side brings back the sale but no purchase, not even a "Buy more".
    rerender(card({ unbuyable: true, owned: true }));
    expect(offers()).toEqual([]);
    expect(shows('Sell position')).toBe(true);
  });
});

// What is missing is left out along with its comma: without a profit or an entry price the
// sentence is just "My Pick". Three bets make it plural and add their number.
test.each([
  [{ pnl: '+$2.10', tone: 'up', entry: '52¢' } as const, 'My Pick, +$2.10, entry 52¢'],
  [{ bets: 3, pnl: '-$1.00', tone: 'down', entry: null } as const, 'My Picks, 3 bets, -$1.00'],
  [{ pnl: null, tone: 'flat', entry: null } as const, 'My Pick'],
])('a pick is told in one sentence', (pick, spoken) => {
  render(myPickBubble(pick));
  expect(screen.getByTestId('my-pick-bubble').props.accessibilityLabel).toBe(spoken);
});

test('a note of a blocked author does not show', () => {
  // Blocks a single author, whose id is the one that the note below carries.
  const slot: ModerationSlot = { Menu: () => null, isBlocked: (authorId) => authorId === 'troll' };
  render(
    <ModerationSlotProvider value={slot}>
      <NoteCard
        name="t"
        body="a note"
        likes={0}
        replies={0}
        liked={false}
        moderation={{
          subjectType: 'comment',
          subjectId: '1',
          authorId: 'troll',
          authorName: 'troll',
          label: 'comment',
        }}
      />
    </ModerationSlotProvider>,
  );
  // Null means that nothing was drawn, not even an empty frame.
  expect(screen.toJSON()).toBeNull();
});
