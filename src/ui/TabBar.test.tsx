/*
 * Runs the bar in a real router with tabs inside a stack, plus a stacked screen that draws the bar
 * without navigator props. The mocks count ticks, mounts of `Home` and tab presses it hears, so
 * the tests can tell a kept screen from a new one.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { router, Stack, Tabs, useNavigation } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect } from 'react';
import { haptics } from '../platform/haptics';
import { TabBar } from './TabBar';

jest.mock('./useReduceMotion', () => ({ useReduceMotion: () => true }));
jest.mock('./Image', () => ({ Image: () => null }));

const tick = jest.spyOn(haptics, 'selection').mockImplementation(() => undefined);
const opened = jest.fn();
const pressedAgain = jest.fn();

function Home() {
  const navigation = useNavigation();
  // Runs on mount only, so its call count is the number of times `Home` was mounted.
  useEffect(opened, []);
  useEffect(() => navigation.addListener('tabPress' as never, pressedAgain), [navigation]);
  return null;
}

const open = (initialUrl = '/home') =>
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
    { initialUrl },
  );
const press = (name: string) => {
  // Screens under the top one may stay mounted with bars of their own; the last match belongs to
  // the top one.
  const top = screen.getAllByRole('tab', { name }).pop();
  if (top) fireEvent.press(top);
};

// Clears the counts but keeps the implementations, so `tick` stays a stub.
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

test('on a stacked screen a tab takes its place, in the one set of tabs there is', () => {
  const app = open();
  // Each round stacks two screens, so a press has to clear both. `Home` in the middle shows that
  // returning to the first tab does not mount it again.
  for (const tab of ['Profile', 'Home', 'Profile']) {
    act(() => router.push('/followers/ana'));
    act(() => router.push('/followers/bo'));
    press(tab);
    expect(app.getPathname()).toBe(`/${tab.toLowerCase()}`);
  }
  // Three, as no tab is selected on a followers screen and each press therefore changes the
  // selection.
  expect(tick).toHaveBeenCalledTimes(3);
  expect(opened).toHaveBeenCalledTimes(1);
  expect(router.canGoBack()).toBe(false);
});

test('where no tabs stand yet, they take the place of the stacked screen', () => {
  // Starts on the stacked screen, so there are no tabs beneath to go back to.
  const app = open('/followers/ana');
  press('Profile');
  expect(app.getPathname()).toBe('/profile');
  expect(screen.getAllByRole('tab', { name: 'Profile' })).toHaveLength(1);
});
