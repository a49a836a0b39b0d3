/*
 * Checks that the support button appears only for a text that calls for it, and that a failed mail
 * link ends in a copied address.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Linking } from 'react-native';
import { SUPPORT_EMAIL } from '../money/texts';
import { copyText } from '../platform/clipboard';
import { SupportMail } from './SupportMail';

jest.mock('../platform/clipboard', () => ({ copyText: jest.fn(async () => undefined) }));

test('a text that sends people to support leads there, also where no mail opens', async () => {
  // The rejection drives the button into its fallback, so the label must change and `copyText`
  // must run.
  const open = jest.spyOn(Linking, 'openURL').mockRejectedValue(new Error('No mail.'));
  const { rerender } = render(<SupportMail text="Not now. Contact support if this looks wrong." />);
  fireEvent.press(screen.getByText(SUPPORT_EMAIL));
  expect(open).toHaveBeenCalledWith(`mailto:${SUPPORT_EMAIL}`);
  expect(await screen.findByText('Address copied')).toBeTruthy();
  expect(copyText).toHaveBeenCalledWith(SUPPORT_EMAIL);
  // This text never mentions support, so the component renders nothing.
  rerender(<SupportMail text="Not now. Try again later." />);
  expect(screen.queryByRole('button')).toBeNull();
});
