import { act, fireEvent, screen } from '@testing-library/react-native';
import { router, Stack, Tabs, useNavigation } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect } from 'react';
import { haptics } from '../platform/haptics';
import { TabBar } from './TabBar';

jest.mock('./useReduceMotion', () => ({ useReduceMotion: () => true }));
jest.mock('./Image', () => ({ Image: () => null }));

const tick = jest.spyOn(haptics, 'selection').mockImplementation(() => undefined);
const pressedAgain = jest.fn();

function Home() {
  const navigation = useNavigation();
  useEffect(() => navigation.addListener('tabPress' as never, pressedAgain), [navigation]);
  return null;
}

const open = () =>
  renderRouter(
    {
      _layout: () => <Stack />,
      '(tabs)/_layout': () => (
        <Tabs
          tabBar={({ state, navigation }) => <TabBar state={state} navigation={navigation} />}
        />
      ),
      '(tabs)/home': Home,
      '(tabs)/profile': () => null,
      'followers/[handle]': () => <TabBar />,
    },
    { initialUrl: '/home' },
  );
const press = (name: string) => {
  const top = screen.getAllByRole('tab', { name }).pop();
  if (top) fireEvent.press(top);
};

beforeEach(() => jest.clearAllMocks());

test('the tab already showing hears its press and stays; another opens with a tick', () => {
  const app = open();
  press('Home');
  expect(pressedAgain).toHaveBeenCalledTimes(1);
  expect(tick).not.toHaveBeenCalled();
  press('Profile');
  expect(app.getPathname()).toBe('/profile');
  expect(tick).toHaveBeenCalledTimes(1);
});

test('on a stacked screen a tab takes its place', () => {
  const app = open();
  act(() => router.push('/followers/ana'));
  press('Profile');
  expect(app.getPathname()).toBe('/profile');
  expect(tick).toHaveBeenCalledTimes(1);
  act(() => router.back());
  expect(app.getPathname()).toBe('/home');
});
