/*
 * Runs the sign-in kit against a fake service whose answers each test can replace, with the
 * browser's auth page mocked. The tests cover a sign-in given up halfway, leaving a stored
 * session, and signing in past a session that can't be renewed.
 */
import { act, waitFor } from '@testing-library/react-native';
import { openAuthSessionAsync, WebBrowserResultType } from 'expo-web-browser';
import { answers, keepSession, openKit } from './fakeSignInService';

jest.mock('expo-web-browser', () => ({
  ...jest.requireActual('expo-web-browser'),
  openAuthSessionAsync: jest.fn(),
}));
jest.mock('expo-linking', () => ({
  ...jest.requireActual('expo-linking'),
  createURL: (path: string) => `murn://${path}`,
}));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('an outside account whose page is closed has signed nobody in', async () => {
  answers['oauth/init'] = () => ({ url: 'https://accounts.test/' });
  const kit = await openKit();
  const login = async () => void (await act(() => kit.current.loginWithOAuth('google')));
  jest.mocked(openAuthSessionAsync).mockResolvedValue({ type: WebBrowserResultType.DISMISS });
  await expect(login()).rejects.toMatchObject({
    code: 'login_with_oauth_was_cancelled_by_user',
  });
  expect(openAuthSessionAsync).toHaveBeenCalled();
  expect(kit.current.user).toBeNull();
});

test('a stored session opens the app, and can be left while the kit’s wallet page is silent', async () => {
  keepSession('anna');
  const kit = await openKit();
  expect(kit.current.user?.id).toBe('anna');
  // Not awaited: the test asks only that the user goes, whether or not the logout promise has
  // settled.
  void kit.current.logout();
  await waitFor(() => expect(kit.current.user).toBeNull());
  expect(kit.current.storedUsers).toEqual([]);
});

test('a session that the service won’t renew stands in nobody’s way', async () => {
  jest.spyOn(console, 'warn').mockReturnValue();
  keepSession('anna');
  const renew = answers.sessions;
  // Renewal now yields nothing, so the kit opens with no user while anna is still stored. That is
  // the state in which sendCode has to log out before it asks for a code.
  answers.sessions = () => null;
  const kit = await openKit();
  expect(kit.current).toMatchObject({ user: null, storedUsers: [{ id: 'anna' }] });
  await act(() => kit.current.sendCode('bert@murn.test'));
  // Put back before the code is checked, so that bert's sign-in meets a service that grants
  // sessions again.
  answers.sessions = renew;
  await act(() => kit.current.loginWithCode({ email: 'bert@murn.test', code: '123456' }));
  expect(kit.current.user?.id).toBe('bert@murn.test');
});
