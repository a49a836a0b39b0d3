/*
 * Shows an error text as an urgent notice whose button retries.
 */
import { Notice } from '../ui/Notice';

type Props = { error: string; onRetry: () => unknown };

export const ReadError = ({ error, onRetry }: Props) => (
  <Notice title={error} action={{ label: 'Retry', onPress: () => void onRetry() }} urgent />
);
