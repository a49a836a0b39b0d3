/*
 * Renders feed cards with one shared market and checks two rules: a match's side is named once,
 * and a press that the head doesn't take reaches the card.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import type { ActivityEmbed } from '../../markets/types';
import { ActivityCard } from './ActivityCard';
import { FeedCard } from './FeedCard';
import { PostHead } from './PostHead';
import { TradePost } from './TradePost';

// Pictures draw nothing here, so the queries meet texts alone.
jest.mock('../../ui/Image', () => ({ Image: () => null }));

const market: ActivityEmbed = {
  title: 'Barcelona vs. Juventus',
  tradedMarket: 'Juventus',
  meta: 'Sports',
  outcomes: [],
  tvl: '',
};
/**
 * Spread into each case, so that the cases differ just in what they say of the side.
 */
const card = { author: 'anna', market, likes: 0, replies: 0, age: '1m ago', date: 'Mar 4' };
const post = { ...card, stats: '', size: '' };

// The last value is how often 'Juventus' stands alone: once on a post, and not at all on a trade,
// whose pill already says 'Juventus · No'.
test.each([
  ['a post', <ActivityCard key="0" post={{ ...card, body: 'Form over names.' }} />, 1],
  ['a trade', <ActivityCard key="1" post={{ ...card, pill: 'Juventus · No' }} />, 0],
  ['a listed post', <TradePost key="2" post={{ ...post, action: 'Posted', side: 'Form.' }} />, 1],
  [
    'a listed trade',
    <TradePost
      key="3"
      post={{ ...post, action: 'Bought', side: 'Juventus · No', sideChip: true }}
    />,
    0,
  ],
])('%s names once which side of a match it is about', (_, shown, times) => {
  render(shown);
  // A string matches the whole text of an element, so neither the title nor the pill counts.
  expect(screen.queryAllByText('Juventus')).toHaveLength(times);
});

test('a press on a face that opens nobody is for the card', () => {
  const open = jest.fn();
  render(
    <FeedCard onPress={open}>
      <PostHead author="anna" avatar={<Text>face</Text>} date="" />
    </FeedCard>,
  );
  // The event climbs from the text to the nearest press handler, here the card's.
  fireEvent.press(screen.getByText('face'));
  expect(open).toHaveBeenCalled();
});
