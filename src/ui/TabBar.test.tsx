import { fireEvent, render, screen } from '@testing-library/react-native';
import { usePathname } from 'expo-router';
import { haptics } from '../platform/haptics';
import { TabBar } from './TabBar';

const mockReplace = jest.fn();
jest.mock('expo-router', () => ({
  usePathname: jest.fn(),
  useRouter: () => ({ replace: mockReplace }),
}));
jest.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, right: 0, bottom: 0, left: 0 }),
}));
jest.mock('./useReduceMotion', () => ({ useReduceMotion: () => true }));
jest.mock('./Image', () => ({ Image: () => null }));

const navigation = { emit: jest.fn() };
const state = { routes: [{ name: 'home', key: 'home-1' }] };

beforeEach(() => {
  jest.clearAllMocks();
  jest.spyOn(haptics, 'selection').mockImplementation(() => undefined);
});

test('the tab already showing hears its press and stays', () => {
  jest.mocked(usePathname).mockReturnValue('/home');
  render(<TabBar state={state} navigation={navigation} />);
  fireEvent.press(screen.getByRole('tab', { name: 'Home', selected: true }));
  expect(navigation.emit).toHaveBeenCalledWith({
    type: 'tabPress',
    target: 'home-1',
    canPreventDefault: true,
  });
  expect(mockReplace).not.toHaveBeenCalled();
  expect(haptics.selection).not.toHaveBeenCalled();
});

test('on a stacked screen nothing is selected and a press leads to the tab', () => {
  jest.mocked(usePathname).mockReturnValue('/followers/ana');
  render(<TabBar />);
  expect(screen.queryByRole('tab', { selected: true })).toBeNull();
  fireEvent.press(screen.getByRole('tab', { name: 'Search' }));
  expect(mockReplace).toHaveBeenCalledWith('/search');
  expect(haptics.selection).toHaveBeenCalledTimes(1);
});
