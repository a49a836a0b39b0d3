import { render } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import { AlertText } from './AlertText';

it('says an alert as it comes, once, and again when it says something else', () => {
  const said = jest.spyOn(AccessibilityInfo, 'announceForAccessibility').mockImplementation();
  const { rerender } = render(<AlertText text={null} />);
  const texts = ['Not saved.', 'Not saved.', 'Retrying in 9s.', 'Retrying in 8s.', null];
  for (const text of [...texts, 'Not saved.']) rerender(<AlertText text={text} />);
  expect(said.mock.calls).toEqual([['Not saved.'], ['Retrying in 9s.'], ['Not saved.']]);
});
