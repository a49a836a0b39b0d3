/*
 * Puts this deposit's fixed title and labels on the shared provider frame; they follow the spread,
 * so they win.
 */
import type { ReactNode } from 'react';
import { ProviderFrame } from '../ProviderFrame';

export const CoinbaseFrame = (props: { onClose: () => void; children: ReactNode }) => (
  <ProviderFrame
    {...props}
    title="Deposit with Apple Pay"
    caption="Powered by Coinbase"
    closeLabel="Close Apple Pay deposit"
    closeText="Close"
  />
);
