import { router } from 'expo-router';
import type { BuyRoute, SellRoute } from './tradeRoutes';

/** A second quick press finds the sheet open, and doesn't stack another one on it. */
export const openTrade = (route: BuyRoute | SellRoute) => router.navigate(route);
