import { useLocalSearchParams } from 'expo-router';
import { useSignedIn } from '../../session/signedIn';
import { SetupScreen } from './SetupScreen';
import type { SetupParams } from './setupParams';

/** The way from a new account to its first deposit, and every later way to add funds. */
export function Setup() {
  const params: SetupParams = useLocalSearchParams();
  const { identity } = useSignedIn();
  // A change of user leaves nothing of the one before.
  return <SetupScreen key={identity} params={params} />;
}
