import { getCoinbaseOnRampUrl, usePrivyClient } from '@privy-io/expo';
import { openBrowserAsync } from 'expo-web-browser';
import { useMemo } from 'react';
import { within } from '../lib/within';
import { isAppActive, onAppActive } from './appState';
import {
  CHECKOUT_NOT_OPENED,
  fundingCancelled,
  type WalletFunding,
  type WalletFundingRequest,
} from './walletFundingKit';

const PAGE_LIMIT_MS = 15_000;
const LEAVES_WITHIN_MS = 1_500;
/** Whoever comes back to the app later has other things in mind. */
const WANTED_FOR_MS = 300_000;

/**
 * The provider's page for this purchase. The kit's own sheet keeps a page that arrives after it was
 * closed, and opens it in the next checkout: with the old amount, for the old wallet.
 */
async function checkoutPage(
  { funding, app }: ReturnType<typeof usePrivyClient>,
  { address, amount, provider }: WalletFundingRequest,
): Promise<string> {
  if (provider === 'moonpay') {
    const { signedUrl } = await funding.moonpay.sign({
      address,
      config: {
        currencyCode: 'USDC_POLYGON',
        paymentMethod: 'credit_debit_card',
        quoteCurrencyAmount: Number(amount),
      },
      useSandbox: false,
    });
    return signedUrl;
  }
  const purchase = { blockchain: 'polygon', asset: 'USDC' } as const;
  const input = await funding.coinbase.initOnRampSession({
    addresses: [{ address, blockchains: [purchase.blockchain] }],
    assets: [purchase.asset],
  });
  const page = getCoinbaseOnRampUrl({
    ...purchase,
    appId: app.appId,
    input,
    amount,
    experience: 'buy',
  });
  return page.url.toString();
}

/**
 * On top of the app's own activity the page would close when a link or a notification opens the app,
 * in the midst of a payment. In a task of their own, Android tells pages apart by the intent's
 * address, which the proxy hides: it would bring an older checkout back, with its old amount. Without
 * an entry among the recent apps a page ends when its owner leaves for the bank's app.
 */
const openPage = (page: string) =>
  openBrowserAsync(page, { createTask: true, useProxyActivity: false, showInRecents: true });

/** Ends once the app is in front, which it may take this long to leave. */
function inFront(leavesWithinMs: number): Promise<void> {
  return new Promise((resolve) => {
    let isAway = !isAppActive();
    const end = () => {
      clearTimeout(timer);
      stop();
      resolve();
    };
    const stop = onAppActive((active) => {
      if (!active) isAway = true;
      else if (isAway) end();
    });
    const timer = setTimeout(() => {
      if (!isAway) end();
    }, leavesWithinMs);
  });
}

export function useWalletFunding(): WalletFunding {
  const privy = usePrivyClient();
  return useMemo(
    () => ({
      offers: (wanted) =>
        privy.app
          .getConfig()
          ?.funding_config?.options.some(
            ({ method, provider }) => method === 'card' && provider === wanted,
          ) ?? false,
      async open(request, isWanted) {
        const orderedAt = Date.now();
        const page = await within(checkoutPage(privy, request), PAGE_LIMIT_MS);
        if (!page) throw new Error(CHECKOUT_NOT_OPENED);
        // Android opens nothing for an app that isn't in front.
        await inFront(0);
        if (!isWanted()) return;
        if (Date.now() - orderedAt > WANTED_FOR_MS) throw fundingCancelled();
        try {
          await openPage(page);
        } catch (cause) {
          throw new Error(CHECKOUT_NOT_OPENED, { cause });
        }
        await inFront(LEAVES_WITHIN_MS);
      },
    }),
    [privy],
  );
}
