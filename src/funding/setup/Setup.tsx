import { useLocalSearchParams } from 'expo-router';
import { useSignIn } from '../../platform/signIn';
import { SetupScreen } from './SetupScreen';
import type { SetupParams } from './setupParams';

/** The way from a new account to its first deposit, and every later way to add funds. */
export function Setup() {
  const params: SetupParams = useLocalSearchParams();
  const identity = useSignIn().user?.id;
  // A change of user leaves nothing of the one before.
  return <SetupScreen key={identity} params={params} />;
}
