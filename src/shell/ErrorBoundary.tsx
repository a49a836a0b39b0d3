/*
 * Shows a notice with a retry button in place of a screen that failed to render, and logs the
 * error from an effect, so that redrawing doesn't log it again.
 */
import { useEffect } from 'react';
import { FullScreenNotice } from './FullScreenNotice';

type Props = { error: Error; retry: () => void };

export function ErrorBoundary({ error, retry }: Props) {
  useEffect(() => {
    console.error('Murn stopped on a render error:', error);
  }, [error]);
  return (
    <FullScreenNotice
      title="Something went wrong"
      body="Murn ran into a problem and couldn’t show this screen. Try again to reopen it."
      action="Try again"
      actionLabel="Try again"
      onPress={retry}
    />
  );
}
