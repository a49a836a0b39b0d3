/*
 * Renders cards from a test record by way of toRailCard, the same path the live card takes. One
 * test moves the clock past the end of a venue match, the other looks at when the footer appears
 * and where its press goes.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { testMarket } from '../server/records/testMarket';
import { MarketCard } from './MarketCard';
import { toRailCard } from './railCard';
import type { LiveMarket } from './types';

jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => true }));

describe('a market card', () => {
  const outcome = { id: 'a', name: 'Yes', probability: null, priceCents: null };
  const market: LiveMarket = testMarket({ question: 'Rain?', outcomes: [outcome] });
  // Lays the changes over the base market and drops the key, which MarketCard does not take.
  const cardOf = (change: Partial<LiveMarket>) => {
    const { key, ...card } = toRailCard({ ...market, ...change });
    return card;
  };

  test('names the other venues while their match holds', () => {
    // Has to come before Date.now() is read, so that the expiry and the card's clock run on the
    // same fake time.
    jest.useFakeTimers();
    const match = {
      matchStatus: 'verified',
      matchedVenues: ['polymarket', 'kalshi'],
      matchesExpiresAtMs: Date.now() + 1000,
    };
    const outcomes = [{ ...outcome, ...match }];
    render(<MarketCard {...cardOf({ outcomes })} onPress={jest.fn()} />);
    // Polymarket is among the matched venues but not in the label, because the card draws it as a
    // separate picture.
    const label = 'Venues with matching outcomes: Kalshi';
    expect(screen.queryByLabelText(label)).not.toBeNull();
    // Lands exactly on the expiry time: a match is already over at that instant, and the card
    // drops it without new props.
    act(() => jest.advanceTimersByTime(1000));
    expect(screen.queryByLabelText(label)).toBeNull();
    jest.useRealTimers();
  });

  test('has a footer only for comments, and one without an action opens the market', () => {
    const onPress = jest.fn();
    const card = cardOf({});
    const { rerender } = render(<MarketCard {...card} onPress={onPress} />);
    // The outcome has no probability, and a dash stands in its place.
    expect(screen.queryByText('—')).not.toBeNull();
    expect(screen.queryByLabelText(/Open comments/)).toBeNull();
    rerender(<MarketCard {...card} onPress={onPress} comments="4 notes" />);
    fireEvent.press(screen.getByLabelText('4 notes. Open comments'));
    // With no onCommentsPress the footer falls back to onPress.
    expect(onPress).toHaveBeenCalledTimes(1);
  });
});
