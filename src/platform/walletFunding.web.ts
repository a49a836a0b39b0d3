/*
 * Plays the card checkout as a dialog, whose buttons settle the promise that `open` gave. Finish
 * hands over to `buyUsdc`, and a failure there fails the checkout too; Cancel fails with the code
 * that callers know as a cancelled purchase.
 */
import { showDialog } from './dialogs';
import { buyUsdc } from './signIn.web';
import { fundingCancelled, type WalletFunding } from './walletFundingKit';

// Development only: names the card providers on offer; both unless it is set.
const OFFERED_KEY = 'murn.dev.cardProviders';

const funding: WalletFunding = {
  // The stored value is a list parted by spaces: with 'moonpay' alone, `offers('coinbase')` gives
  // false.
  offers: (provider) =>
    (localStorage.getItem(OFFERED_KEY) ?? 'coinbase moonpay').split(' ').includes(provider),
  open: ({ address, amount, provider }) =>
    new Promise((resolve, reject) => {
      showDialog({
        title: `Buy ${amount} USDC`,
        message: `The card checkout of ${provider}, played by the browser. To ${address}`,
        buttons: [
          { text: 'Finish', onPress: () => resolve(buyUsdc({ address, amount })) },
          { text: 'Fail', onPress: () => reject(new Error('The card was declined.')) },
          { text: 'Cancel', style: 'cancel', onPress: () => reject(fundingCancelled()) },
        ],
      });
    }),
};

/**
 * One object serves every render, so effects and memos that depend on it don't run again.
 */
export const useWalletFunding = (): WalletFunding => funding;
