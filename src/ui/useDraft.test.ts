/*
 * Checks that `useDraft` compares content by value, not by identity.
 */
import { renderHook } from '@testing-library/react-native';
import { useDraft } from './useDraft';

test('a draft lasts while nothing in it changes, and never comes back', () => {
  const { result, rerender } = renderHook((content: { text: string }) => useDraft(content), {
    initialProps: { text: 'gm all' },
  });
  const first = result.current;
  rerender({ text: 'gm all' });
  expect(result.current).toBe(first);
  const keys = new Set([first.key]);
  // Returning to the first text still makes a new draft, hence three keys and not two.
  for (const text of ['', 'gm all']) {
    rerender({ text });
    keys.add(result.current.key);
  }
  expect(keys.size).toBe(3);
});
