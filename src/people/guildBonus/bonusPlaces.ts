import { router } from 'expo-router';
import { marketListDestination } from '../../markets/marketLists';
import { openTab } from '../../ui/openTab';

export const BONUS_GUILDS_HREF = '/bonus-guilds';
const TRENDING = marketListDestination('trending', 'all');

export const openBonusGuilds = () => router.push(BONUS_GUILDS_HREF);
export const openBonusDeposit = () =>
  router.push({
    pathname: '/setup',
    params: { view: 'funds', amount: '10', network: 'polygon' },
  });
export const openTrending = () => router.push(TRENDING);
export const openProfile = () => openTab('/profile');
/** The time makes the tab turn to its first page, whichever it was on. */
export const openTraders = () =>
  openTab({
    pathname: '/community',
    params: { tab: 'discover', at: String(Date.now()) },
  });

/** Where each step is made, with the label of its small button. */
export const bonusActions = {
  deposit: { label: 'Deposit', open: openBonusDeposit },
  markets: { label: 'Find markets', open: openTrending },
  traders: { label: 'Find traders', open: openTraders },
  profile: { label: null, open: openProfile },
};
