import { type Href, router } from 'expo-router';

export const goBackOr = (standIn: Href) =>
  router.canGoBack() ? router.back() : router.replace(standIn);

/** A screen that was opened by its address has none before it: Home stands in. */
export const goBack = () => goBackOr('/home');
