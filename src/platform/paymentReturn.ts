import { TurboModuleRegistry } from 'react-native';

/** Hands a payment provider's return link to its kit, where the device has one. */
export function forwardPaymentReturn(link: string): void {
  if (!TurboModuleRegistry.get('OnrampSdk')) return;
  import('@stripe/stripe-react-native')
    .then((stripe) => stripe.handleURLCallback(link))
    .catch(() => undefined);
}
