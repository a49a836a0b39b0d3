/*
 * Checks how pushAccess turns the system's permission answer into one of three states, with the
 * native read mocked.
 */
import { getPermissionsAsync } from 'expo-notifications';
import { pushAccess } from './notifications';

jest.mock('expo-notifications', () => ({ getPermissionsAsync: jest.fn() }));

// The first two rows share the status 'denied', so canAskAgain alone tells 'askable' from
// 'refused'.
test.each([
  ['fresh on Android 13', { status: 'denied', canAskAgain: true }, 'askable'],
  ['refused for good, or off in the settings', { status: 'denied', canAskAgain: false }, 'refused'],
  ['allowed', { status: 'granted', canAskAgain: true }, 'granted'],
])('a phone that is %s', async (_, permission, expected) => {
  jest.mocked(getPermissionsAsync).mockResolvedValue(permission as never);
  expect(await pushAccess()).toBe(expected);
});
