/*
 * Follows one photo from its address through a failed load to the connection's return, which the
 * test brings about itself.
 */
import { act, renderHook } from '@testing-library/react-native';
import { onConnectionBack } from '../server/connection';
import { usePicture } from './usePicture';

jest.mock('../server/connection', () => ({ onConnectionBack: jest.fn() }));

test('a photo that can’t be loaded goes until the connection returns', () => {
  const { result } = renderHook(() => usePicture('https://a/face'));
  expect(result.current?.source).toEqual({ uri: 'https://a/face' });
  expect(onConnectionBack).not.toHaveBeenCalled();
  act(() => result.current?.onError());
  expect(result.current).toBeNull();
  // Calls what the hook handed to the mock after the failure.
  act(() => jest.mocked(onConnectionBack).mock.lastCall?.[0]());
  expect(result.current).not.toBeNull();
});
