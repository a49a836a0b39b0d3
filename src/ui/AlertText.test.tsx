import { render } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import { AlertText } from './AlertText';

it('says an alert as it comes, once, and again when it says something else', () => {
  const said = jest.spyOn(AccessibilityInfo, 'announceForAccessibility').mockImplementation();
  const { rerender } = render(<AlertText text={null} />);
  for (const text of ['Not saved.', 'Not saved.', 'Try again.', null, 'Try again.']) {
    rerender(<AlertText text={text} />);
  }
  expect(said.mock.calls).toEqual([['Not saved.'], ['Try again.'], ['Try again.']]);
});
