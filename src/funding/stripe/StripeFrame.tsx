/*
 * Puts its children in the common provider frame, with Stripe's title, caption and mark set after
 * the caller's props.
 */
import type { ReactNode } from 'react';
import { ProviderFrame } from '../ProviderFrame';

export const StripeFrame = (props: {
  onClose: () => void;
  news?: string | null;
  children: ReactNode;
}) => (
  <ProviderFrame
    {...props}
    title="Deposit with Stripe"
    caption="Credit or debit card"
    mark={{ letter: 'S', color: '#635bff' }}
    closeLabel="Close Stripe deposit"
  />
);
