/*
 * Opens a market's page, either at its start or at its comments.
 */
import { router } from 'expo-router';

export const openMarket = (id: string) => router.push({ pathname: '/market/[id]', params: { id } });

export const openMarketComments = (id: string) =>
  router.push({ pathname: '/market/[id]', params: { id, section: 'comments' } });
