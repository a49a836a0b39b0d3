/*
 * Holds the fixed wording and icon for each wallet history category. The icons are loaded once
 * into a shared map, and the table of texts takes its pictures from that map. Nothing here depends
 * on the records read; it is plain data looked up by category.
 */
import type { Picture } from '../../ui/Icon';
import type { WalletHistoryCategory } from './readWalletHistory';

/**
 * `satisfies` checks that each value fits Picture yet keeps the exact keys in the type. With a
 * plain Record<string, Picture> annotation, a misspelt key such as `walletHistoryAssets.depositt`
 * would compile.
 */
export const walletHistoryAssets = {
  withdraw: require('../../../assets/murn/wallet-history/withdraw.svg'),
  deposit: require('../../../assets/murn/wallet-history/deposit.svg'),
  gift: require('../../../assets/murn/wallet-history/gift.svg'),
  right: require('../../../assets/murn/wallet-history/right.svg'),
  clock: require('../../../assets/murn/wallet-history/clock.svg'),
  check: require('../../../assets/murn/wallet-history/check.svg'),
  failed: require('../../../assets/murn/wallet-history/failed.svg'),
} satisfies Record<string, Picture>;

type Texts = {
  title: string;
  heading: string;
  subtitle: string;
  icon: Picture;
  /** Cashbacks always come with a notice that says more. */
  empty?: string;
  noteTitle: string;
  note: string;
};

/**
 * Keyed by the full category union, so adding a category to WalletHistoryCategory stops this from
 * compiling until its texts are written. `empty` is the one text that may be left out, and a
 * reader of it must handle undefined.
 */
export const walletHistoryCategories: Record<WalletHistoryCategory, Texts> = {
  withdrawals: {
    title: 'Withdrawals',
    heading: 'Money sent',
    subtitle: 'Withdrawals from your Murn wallet.',
    icon: walletHistoryAssets.withdraw,
    empty: 'No withdrawals recorded yet.',
    noteTitle: 'About pending withdrawals',
    note: 'Pending withdrawals are still processing. Expand a transaction to check its status and transfer details.',
  },
  deposits: {
    title: 'Deposits',
    heading: 'Money added',
    subtitle: 'Deposits into your Murn wallet.',
    icon: walletHistoryAssets.deposit,
    empty: 'No deposits recorded in this history yet.',
    noteTitle: 'Waiting for a deposit?',
    note: 'Transfers need network confirmation before they are available. Pull down to check for updates.',
  },
  cashbacks: {
    title: 'Cashbacks',
    heading: 'Your trading rewards',
    subtitle: 'Cashback earned from your trades.',
    icon: walletHistoryAssets.gift,
    noteTitle: 'About your rewards',
    note: 'Earned cashback and cash-outs are shown separately. Check your profile for cashback available to claim.',
  },
};
