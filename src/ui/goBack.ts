import { router } from 'expo-router';

/** A screen that was opened by its address has none before it: Home stands in. */
export const goBack = () => (router.canGoBack() ? router.back() : router.replace('/home'));
