import { usePrivyClient } from '@privy-io/expo';
import { useFundWallet } from '@privy-io/expo/ui';
import { useMemo } from 'react';
import { isRecord } from '../lib/record';
import { CHECKOUT_NOT_OPENED, type WalletFunding } from './walletFundingKit';

const POLYGON = {
  id: 137,
  name: 'Polygon',
  nativeCurrency: { name: 'POL', symbol: 'POL', decimals: 18 },
  rpcUrls: { default: { http: ['https://polygon-rpc.com'] } },
  blockExplorers: { default: { name: 'PolygonScan', url: 'https://polygonscan.com' } },
};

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
        }).catch((failure: unknown) => {
          // Without a code it isn't the service that speaks, but the phone.
          const isServices = isRecord(failure) && typeof failure.code === 'string';
          throw isServices ? failure : new Error(CHECKOUT_NOT_OPENED, { cause: failure });
        }),
    }),
    [fundWallet, privy],
  );
}
