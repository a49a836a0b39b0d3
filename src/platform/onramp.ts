import { initStripe, Onramp as Kit, useOnramp as useKit } from '@stripe/stripe-react-native';
import { useMemo } from 'react';
import { TurboModuleRegistry } from 'react-native';
import type { Onramp } from './onrampKit';

/** Whether this build has the native component that takes card payments. */
export const hasOnrampComponent = (): boolean => TurboModuleRegistry.get('OnrampSdk') !== null;

/** Only for builds that have the component. */
export function useOnramp(): Onramp {
  const kit = useKit();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the kit's functions never change.
  return useMemo(
    () => ({
      ...kit,
      async start({ publishableKey, urlScheme, merchantDisplayName, colors }) {
        await initStripe({ publishableKey, urlScheme });
        return kit.configure({
          merchantDisplayName,
          appearance: { style: 'ALWAYS_LIGHT', lightColors: colors },
        });
      },
      collectCard: () => kit.collectPaymentMethod('Card'),
      registerWalletAddress: (address, network) =>
        kit.registerWalletAddress(address, Kit.CryptoNetwork[network]),
      isAuthError: (failure) => kit.isAuthError(Object(failure)),
    }),
    [],
  );
}
