import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { useSignedIn } from '../session/signedIn';
import { holdBundledImages } from '../ui/bundledImages';
import { MarketScreen } from './MarketScreen';

/** A page for each market and person: neither sees what belongs to another. */
export function MarketRoute() {
  const { id, variant } = useLocalSearchParams<{ id: string; variant?: string }>();
  const { identity, version } = useSignedIn();
  useEffect(holdBundledImages, []);
  const key = JSON.stringify([id.toLowerCase(), variant, identity, version]);
  return <MarketScreen key={key} id={id} sample={variant ?? id} />;
}
