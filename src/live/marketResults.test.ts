/*
 * Renders useStandingResult with a changing pair of heard and recorded winners, where each step
 * builds on the one before.
 */
import { renderHook } from '@testing-library/react-native';
import { useStandingResult } from './marketResults';

test('a result that was heard stands until a later record names another winner', () => {
  const { result, rerender } = renderHook(
    ({ heard, recorded }: { heard: string | null; recorded: string | null }) =>
      useStandingResult(heard, recorded),
    { initialProps: { heard: null, recorded: 'No' } },
  );
  const after = (heard: string, recorded: string | null) => {
    rerender({ heard, recorded });
    return result.current;
  };
  // The record is from before it was heard.
  expect(after('Yes', 'No')).toBe('Yes');
  // Names match regardless of case.
  expect(after('Yes', 'yes')).toBe('Yes');
  // The record hasn't changed since, so the newly heard result outweighs it.
  expect(after('No', 'yes')).toBe('No');
  expect(after('No', null)).toBe('No');
  expect(after('Yes', null)).toBe('Yes');
  // Now the record itself has changed, to another winner.
  expect(after('Yes', 'No')).toBeNull();
});
