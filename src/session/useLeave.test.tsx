/*
 * Renders a small route tree and checks that leave, taken from the root layout, ends on the start
 * screen with its params and with nothing to go back to.
 */
import { act } from '@testing-library/react-native';
import { router, Stack, Tabs } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useLeave } from './useLeave';

let leave: ReturnType<typeof useLeave>;

test.each(['/home', '/settings', '/trade/buy', '/'])(
  'whoever leaves from %s finds no screen behind the start',
  (from) => {
    const app = renderRouter(
      {
        _layout: function Root() {
          leave = useLeave();
          return <Stack />;
        },
        index: () => null,
        '(tabs)/_layout': () => <Tabs />,
        '(tabs)/home': () => null,
        settings: () => null,
        'trade/_layout': () => <Stack />,
        'trade/buy': () => null,
      },
      { initialUrl: '/home' },
    );
    act(() => router.push('/settings'));
    // Opens a screen other than the last one to come, so that there is a history below it.
    act(() => router.push(from === '/home' ? '/settings' : '/home'));
    act(() => router.push(from as '/'));
    act(() => leave({ expired: '1' }));
    expect(app.getPathnameWithParams()).toBe('/?expired=1');
    expect(router.canGoBack()).toBe(false);

    // Leaving once more from the start must still replace the params.
    act(() => leave({ deleted: '1' }));
    expect(app.getPathnameWithParams()).toBe('/?deleted=1');
    app.unmount();
  },
);
