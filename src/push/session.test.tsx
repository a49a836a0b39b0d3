/*
 * Renders the hook twice in one component over a faked sign-in, and checks that both uses share
 * one auth object and that a guard can be captured only once an identity has been drawn.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useSignIn } from '../platform/signIn';
import { capturePushAuth, getPushAuthRender, usePushSession } from './session';

const kit = { ready: false, user: null as { id: string } | null };
jest.mock('../platform/signIn', () => ({
  useSignIn: jest.fn(),
  readAccessToken: async () => null,
}));
jest.mock('../platform/notifications', () => ({ pushAccess: async () => 'refused' }));
jest.mock('../platform/secureStore', () => ({ secureStore: { get: async () => null } }));
jest.mock('../server/releaseProfile', () => ({ API_BASE: 'http://murn.test' }));

test('screens share one sign-in state, and guards follow what they drew', async () => {
  // Each render gets a fresh copy of kit, so changing kit and rendering again is what signs the
  // user in.
  jest.mocked(useSignIn).mockImplementation(() => ({ ...kit }) as ReturnType<typeof useSignIn>);
  const { result, rerender } = await renderHook(() => [usePushSession(), usePushSession()]);
  expect(capturePushAuth()).toBeNull();

  Object.assign(kit, { ready: true, user: { id: 'did:privy:anna' } });
  await rerender({});
  // Waiting inside act lets the asynchronous restore finish and its state updates reach the hook
  // before the result is read.
  await act(async () => {
    await new Promise((done) => setTimeout(done, 20));
  });
  const [first, second] = result.current;
  expect(first?.auth).toBe(second?.auth);
  expect(first?.auth).toBe(getPushAuthRender());
  expect(first?.state).toMatchObject({ identity: 'did:privy:anna', phase: 'ready' });
  expect(capturePushAuth()).toMatchObject({ identity: 'did:privy:anna' });
});
