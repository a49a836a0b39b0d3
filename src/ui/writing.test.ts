/*
 * Checks how long written text is kept once the screens showing it are gone: unsent text survives,
 * a mere draft does not, and both belong to one person in one place.
 */
import { renderHook } from '@testing-library/react-native';
import { createWriting, useWriting } from './writing';

let mockIdentity = 'anna';
jest.mock('../session/signedIn', () => ({ useSignedIn: () => ({ identity: mockIdentity }) }));

const notes = createWriting(
  () => ({ text: '', failed: false }),
  ({ failed }) => failed,
);
const open = (place: string) => renderHook(() => useWriting(notes, place));

test('what couldn’t be sent waits in its place for whoever wrote it, and for nobody else', () => {
  const first = open('a');
  Object.assign(first.result.current, { text: 'gm', failed: true });
  const typed = open('b');
  typed.result.current.text = 'half a th';
  first.unmount();
  typed.unmount();
  expect(open('b').result.current.text).toBe('');

  const again = open('a');
  expect(again.result.current.text).toBe('gm');
  mockIdentity = 'ben';
  // The entry is keyed by identity and place, so this rerender gets a fresh one for ben, while
  // anna's failed text stays held under her own key until she is back.
  again.rerender({});
  expect(again.result.current.text).toBe('');
  mockIdentity = 'anna';
  again.rerender({});
  expect(again.result.current.text).toBe('gm');
});

test('what couldn’t be sent from one of two screens of a place stands on the other, and outlives it', () => {
  const below = open('twice');
  const above = open('twice');
  Object.assign(above.result.current, { text: 'gm', failed: true });
  above.unmount();
  expect(below.result.current.text).toBe('gm');
  below.unmount();
  expect(open('twice').result.current.text).toBe('gm');
});
