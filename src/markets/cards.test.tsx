/*
 * Renders the market cards and checks what a person reads, hears from a screen reader and sets off
 * by pressing. Most checks go by visible text or spoken label, so a change of wording in a card
 * must be repeated here. Comments and notes are rendered inside a provider that supplies the
 * moderation menu and decides who is blocked.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { ComponentProps, ReactElement } from 'react';
import { Text } from 'react-native';
import { testMarket } from '../server/records/testMarket';
import { CommentCard } from './CommentCard';
import type { HolderRow } from './HolderLine';
import { MarketCard } from './MarketCard';
import {
  type ModerationSlot,
  ModerationSlotProvider,
  type ModerationTarget,
} from './moderationSlot';
import { NoteCard } from './NoteCard';
import { OutcomeCard } from './OutcomeCard';
import { myPickBubble } from './PickBubble';
import { toRailCard } from './railCard';
import { TopHolders } from './TopHolders';
import type { LiveMarket } from './types';

// With motion reduced, the tests needn't wait for animations.
jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => true }));

const Menu = () => <Text>•••</Text>;

const press = (label: string) => fireEvent.press(screen.getByText(label));
const shows = (text: string | RegExp) => screen.queryByText(text) !== null;

describe('top holders', () => {
  // The two rows differ in what decides their list: ana has no account, and murnOnly keeps "You"
  // out of the general list.
  const ana: HolderRow = { name: 'ana', isMurn: false };
  const you: HolderRow = { name: 'You', isMurn: true, murnOnly: true };

  // Loading and failure each have two texts, as rows that are already known stay visible. Neither
  // state may claim that there are no holders.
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
    // The "1" is the count of holders with an account.
    expect([shows('ana'), shows('You'), shows('1')]).toEqual([false, true, true]);
    // The chosen tab survives new data, so the list of accounts is now empty and has its own text.
    rerender(<TopHolders holders={[ana]} />);
    expect(shows('No Murn profiles in these top holders')).toBe(true);
  });
});

describe('an outcome card', () => {
  const props = { name: 'Lakers', percent: '42%', yesPrice: '42¢', noPrice: '59¢' };

  test('asks for its holders each time it opens, even between two draws', () => {
    const onExpand = jest.fn();
    render(<OutcomeCard {...props} holdersStatus="loading" onExpand={onExpand} />);
    // Found while the card is still closed, as the query asks for a button that isn't expanded.
    // The reference is kept for the presses below.
    const top = screen.getByRole('button', { expanded: false });
    press('Lakers');
    expect(shows('Loading top holders…')).toBe(true);
    // Inside one act both presses land before the next draw. The card is open, so the first closes
    // it and the second opens it again, which makes two openings in total. A handler that relied
    // on the last drawn state would take both for closing and leave the count at 1.
    act(() => {
      fireEvent.press(top);
      fireEvent.press(top);
    });
    expect(onExpand).toHaveBeenCalledTimes(2);
  });

  // Turning defaultExpanded on opens a card that is already mounted, but turning it off again
  // doesn't close it. onExpand is kept for openings by a press.
  test('opens when told to, without asking', () => {
    const onExpand = jest.fn();
    const card = (open: boolean) => (
      <OutcomeCard {...props} holdersStatus="ready" onExpand={onExpand} defaultExpanded={open} />
    );
    const { rerender } = render(card(false));
    expect(shows('Top holders')).toBe(false);
    rerender(card(true));
    rerender(card(false));
    expect(shows('Top holders')).toBe(true);
    expect(onExpand).not.toHaveBeenCalled();
  });

  // Columns are the case, the changed props, the button's label and the arguments that onBuy gets.
  // With a single buySide the button shows yesPrice even when the side is "no": the label says
  // 42¢, not 59¢.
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
});

// Parts that are null drop out of the sentence, and a number of bets turns "Pick" into "Picks".
test.each([
  [{ pnl: '+$2.10', tone: 'up', entry: '52¢' } as const, 'My Pick, +$2.10, entry 52¢'],
  [{ bets: 3, pnl: '-$1.00', tone: 'down', entry: null } as const, 'My Picks, 3 bets, -$1.00'],
  [{ pnl: null, tone: 'flat', entry: null } as const, 'My Pick'],
])('a pick is told in one sentence', (pick, spoken) => {
  render(myPickBubble(pick));
  expect(screen.getByTestId('my-pick-bubble').props.accessibilityLabel).toBe(spoken);
});

describe('what people write', () => {
  // Name and id are the same here, so one word sets both who is shown and who is blocked.
  const target = (authorId: string): ModerationTarget => ({
    subjectType: 'comment',
    subjectId: '1',
    authorId,
    authorName: authorId,
    label: 'comment',
  });
  const slot: ModerationSlot = {
    Menu,
    isBlocked: (authorId) => authorId === 'troll',
  };
  // Goes through a wrapper because the menu and the block list reach the cards by context, not by
  // props.
  const show = (card: ReactElement) =>
    render(card, {
      wrapper: ({ children }) => (
        <ModerationSlotProvider value={slot}>{children}</ModerationSlotProvider>
      ),
    });

  test('nothing of a blocked author', () => {
    show(
      <>
        <NoteCard
          name="t"
          body="a note"
          likes={0}
          replies={0}
          liked={false}
          moderation={target('troll')}
        />
        <CommentCard body="a comment" moderation={target('troll')} />
      </>,
    );
    // Null means that no empty frame is left behind either.
    expect(screen.toJSON()).toBeNull();
  });

  // A blocked author's name is hidden in the same words as an unavailable comment. A reply to the
  // post itself counts as a comment: its delete label says so, and a blocked author's line is left
  // out altogether.
  test.each([
    [{ replyTo: 'ana', replyToAuthorId: 'ana' }, 'Replying to ana', 'Delete reply'],
    [{ replyTo: 'ana', replyToPost: true }, 'Replying to ana', 'Delete comment'],
    [
      { replyTo: 'ana', replyToUnavailable: true },
      'Replying to an unavailable comment',
      'Delete reply',
    ],
    [
      { replyTo: 't', replyToAuthorId: 'troll' },
      'Replying to an unavailable comment',
      'Delete reply',
    ],
    [{ replyTo: 't', replyToAuthorId: 'troll', replyToPost: true }, null, 'Delete comment'],
  ])('%j', (reply, line, deleteLabel) => {
    show(<CommentCard body="me too" {...reply} onDelete={jest.fn()} moderation={target('me')} />);
    // The missing line becomes null, to match the table's null.
    expect(screen.queryByText(/^Replying/)?.props.children ?? null).toBe(line);
    expect(screen.getByLabelText(deleteLabel)).toBeTruthy();
    // With onDelete given, the delete button takes the place of the menu.
    expect(shows('•••')).toBe(false);
  });

  test('a comment that is being deleted takes no more presses', () => {
    const onAct = jest.fn();
    const card = (
      <CommentCard
        body="b"
        onLike={onAct}
        onReply={onAct}
        onDelete={onAct}
        deleting
        moderation={target('me')}
      />
    );
    show(card);
    // "0 comments" is the label of the reply button. One shared mock is enough, as none of the
    // three may fire.
    for (const label of ['Like', '0 comments', 'Delete comment']) {
      fireEvent.press(screen.getByLabelText(label));
    }
    expect(onAct).not.toHaveBeenCalled();
  });
});

describe('a market card', () => {
  // The null probability is what the footer test later sees as a dash.
  const outcome = { id: 'a', name: 'Yes', probability: null, priceCents: null };
  const market: LiveMarket = testMarket({ question: 'Rain?', outcomes: [outcome] });
  const cardOf = (change: Partial<LiveMarket>) => {
    // React keeps key for itself, so it is taken out before the rest is spread as props.
    const { key, ...card } = toRailCard({ ...market, ...change });
    return card;
  };

  test('names the other venues while their match holds', () => {
    // The fake clock also drives Date.now, so the expiry below and the advance of 1000 ms are
    // measured on the same clock.
    jest.useFakeTimers();
    const match = {
      matchStatus: 'verified',
      matchedVenues: ['polymarket', 'kalshi'],
      matchesExpiresAtMs: Date.now() + 1000,
    };
    const outcomes = [{ ...outcome, ...match }];
    render(<MarketCard {...cardOf({ outcomes })} onPress={jest.fn()} />);
    // Polymarket is in the list of matches too, but the label leaves it out and names the other
    // venue.
    const label = 'Venues with matching outcomes: Kalshi';
    expect(screen.queryByLabelText(label)).not.toBeNull();
    // Nothing is rendered again by hand: the card must notice the expiry by itself.
    act(() => jest.advanceTimersByTime(1000));
    expect(screen.queryByLabelText(label)).toBeNull();
    jest.useRealTimers();
  });

  test('has a footer only for comments, and one without an action opens the market', () => {
    const onPress = jest.fn();
    const card = cardOf({});
    const { rerender } = render(<MarketCard {...card} onPress={onPress} />);
    expect(shows('—')).toBe(true);
    expect(screen.queryByLabelText(/Open comments/)).toBeNull();
    rerender(<MarketCard {...card} onPress={onPress} comments="4 notes" />);
    fireEvent.press(screen.getByLabelText('4 notes. Open comments'));
    // Exactly one call also shows that the press isn't counted for both footer and card.
    expect(onPress).toHaveBeenCalledTimes(1);
  });
});
