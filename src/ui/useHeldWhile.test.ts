/*
 * Takes the hook through a hold and its release, comparing what each render returned.
 */
import { renderHook } from '@testing-library/react-native';
import { useHeldWhile } from './useHeldWhile';

test('what is held keeps its value, and then catches up', () => {
  const { result, rerender } = renderHook(
    ({ isHeld, value }: { isHeld: boolean; value: number }) => useHeldWhile(isHeld, value),
    { initialProps: { isHeld: false, value: 1 } },
  );
  const seen = [
    { isHeld: true, value: 2 },
    { isHeld: true, value: 3 },
    { isHeld: false, value: 4 },
  ].map((props) => {
    rerender(props);
    return result.current;
  });
  // The hold keeps 1 while 2 and 3 pass by; the render that ends it gives 4 at once.
  expect(seen).toEqual([1, 1, 4]);
});
