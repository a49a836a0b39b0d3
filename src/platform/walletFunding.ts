import { usePrivyClient } from '@privy-io/expo';
import { useFundWallet } from '@privy-io/expo/ui';
import { useMemo } from 'react';
import { isRecord } from '../lib/record';
import { isAppActive, onAppActive } from './appState';
import { CHECKOUT_NOT_OPENED, FUNDING_CANCELLED, type WalletFunding } from './walletFundingKit';

const POLYGON = {
  id: 137,
  name: 'Polygon',
  nativeCurrency: { name: 'POL', symbol: 'POL', decimals: 18 },
  rpcUrls: { default: { http: ['https://polygon-rpc.com'] } },
  blockExplorers: { default: { name: 'PolygonScan', url: 'https://polygonscan.com' } },
};

const LEAVES_WITHIN_MS = 1_500;

/** Whether another app comes in front now; answers once the user is back. */
function isLeftForAnother(): Promise<boolean> {
  return new Promise((resolve) => {
    let isAway = !isAppActive();
    const answer = (wasLeft: boolean) => {
      clearTimeout(timer);
      stop();
      resolve(wasLeft);
    };
    const stop = onAppActive((active) => {
      if (!active) isAway = true;
      else if (isAway) answer(true);
    });
    const timer = setTimeout(() => {
      if (!isAway) answer(false);
    }, LEAVES_WITHIN_MS);
  });
}

export function useWalletFunding(): WalletFunding {
  const privy = usePrivyClient();
  const { fundWallet } = useFundWallet();
  return useMemo(
    () => ({
      offers: (wanted) =>
        privy.app
          .getConfig()
          ?.funding_config?.options.some(
            ({ method, provider }) => method === 'card' && provider === wanted,
          ) ?? false,
      open: ({ address, amount, provider }) =>
        fundWallet({
          address,
          amount,
          asset: 'USDC',
          chain: POLYGON,
          defaultPaymentMethod: 'card',
          card: { preferredProvider: provider },
        }).catch(async (failure: unknown) => {
          const code = isRecord(failure) ? failure.code : undefined;
          // Android can't wait for a browser: the sheet takes the provider's page for closed, and
          // itself for cancelled, as soon as the page opens.
          if (code === FUNDING_CANCELLED && (await isLeftForAnother())) return;
          // Without a code it isn't the service that speaks, but the phone.
          throw typeof code === 'string'
            ? failure
            : new Error(CHECKOUT_NOT_OPENED, { cause: failure });
        }),
    }),
    [fundWallet, privy],
  );
}
