/*
 * Copies or shares a link to a market and reports a failure in a dialog, so callers need not catch
 * a failed copy or share themselves.
 */
import { copyText } from '../platform/clipboard';
import { showDialog } from '../platform/dialogs';
import { shareText } from '../platform/share';

/**
 * Encoding keeps an id with a slash or a question mark inside one path segment.
 */
const linkOf = (id: string) => `murn://market/${encodeURIComponent(id)}`;

export async function copyMarket(id: string) {
  try {
    // Awaited, so that a rejected copy reaches the catch and the success dialog is skipped.
    await copyText(linkOf(id));
    showDialog({ title: 'Link copied', message: 'The market link is ready to paste.' });
  } catch {
    showDialog({ title: 'Could not copy', message: 'Please try again.' });
  }
}

export async function shareMarket(id: string, title: string) {
  try {
    await shareText(`${title}\n${linkOf(id)}`);
  } catch {
    showDialog({ title: 'Could not share', message: 'Please try again.' });
  }
}
