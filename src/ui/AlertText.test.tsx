/*
 * Checks through a mocked `announceForAccessibility` when an alert is spoken and when it stays
 * silent. The component and its hook are rendered again with new texts, and the calls are compared
 * with what a listener should hear.
 */
import { render, renderHook } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import { AlertText, useSpokenAlert } from './AlertText';

it('says an alert as it comes, once, and again when it says something else', () => {
  const said = jest.spyOn(AccessibilityInfo, 'announceForAccessibility').mockImplementation();
  const { rerender } = render(<AlertText text={null} />);
  // A repeated text is silent, and so is a countdown that differs only in its number. The null
  // ends the alert, so the same words are spoken again afterwards.
  const texts = ['Not saved.', 'Not saved.', 'Retrying in 9s.', 'Retrying in 8s.', null];
  for (const text of [...texts, 'Not saved.']) rerender(<AlertText text={text} />);
  expect(said.mock.calls).toEqual([['Not saved.'], ['Retrying in 9s.'], ['Not saved.']]);
});

it('says a failure once while the same thing is tried again by itself', () => {
  const said = jest.spyOn(AccessibilityInfo, 'announceForAccessibility').mockImplementation();
  // The spy may still hold calls from the test above, which would spoil the counts.
  said.mockClear();
  const { rerender } = renderHook(
    ({ text, retrying }: { text: string | null; retrying: boolean }) =>
      useSpokenAlert(text, retrying),
    { initialProps: { text: 'No quote.' as string | null, retrying: false } },
  );
  // The text goes away only for the retry, so its return is no news. Below, it goes away without a
  // retry, and the same text is spoken a second time.
  rerender({ text: null, retrying: true });
  rerender({ text: 'No quote.', retrying: false });
  expect(said).toHaveBeenCalledTimes(1);
  rerender({ text: null, retrying: false });
  rerender({ text: 'No quote.', retrying: false });
  expect(said).toHaveBeenCalledTimes(2);
});
