/*
 * Checks that a bonus card which arrives late stays away while another card is in view and appears
 * once the first place is in view again. The mocked hooks hand their setters to the test, which
 * delivers the bonus and moves the strip without any real scrolling.
 */
import { act, render, screen } from '@testing-library/react-native';
import { Promotions } from './Promotions';

/**
 * Both are filled while Promotions renders, so they can be called only after that.
 */
let mockArrive: (bonus: object) => void;
let mockLookAt: (place: number) => void;
jest.mock('expo-router', () => ({ router: {} }));
jest.mock('./SportsBanner', () => ({ SportsBanner: () => null }));
jest.mock('../people/guildBonus/useGuildBonus', () => ({
  useBonusHomeCard() {
    const [bonus, setBonus] = jest.requireActual('react').useState(null);
    mockArrive = setBonus;
    return bonus;
  },
}));
jest.mock('../people/guildBonus/BonusHomeCard', () => {
  const { Text } = jest.requireActual('react-native');
  return { BonusHomeCard: () => <Text>Bonus</Text> };
});
jest.mock('../ui/useSnapScroll', () => ({
  useSnapScroll({ onNearest }: { onNearest: typeof mockLookAt }) {
    mockLookAt = onNearest;
    return { stripProps: {} };
  },
}));

test('a bonus that comes late takes its first place once nobody looks at another card', () => {
  render(<Promotions />);
  act(() => mockLookAt(1));
  act(() => mockArrive({}));
  expect(screen.queryByText('Bonus')).toBeNull();
  act(() => mockLookAt(0));
  expect(screen.getByText('Bonus')).toBeTruthy();
});
