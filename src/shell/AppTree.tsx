/*
 * Puts the app together inside its providers and gives the server requests their access token
 * reader. UpdateGate encloses the sign-in provider, the sessions and the screens. Within
 * SignedInSession the session parts and hosts are siblings of RootStack, so they don't depend on
 * which screen is open.
 */
import { StatusBar } from 'expo-status-bar';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { ModerationProvider } from '../moderation/ModerationProvider';
import { GuildBonusSession } from '../people/guildBonus/GuildBonusSession';
import { readAccessToken, SignInProvider, SignInUi } from '../platform/signIn';
import { buildSettings } from '../server/buildSettings';
import { API_BASE } from '../server/releaseProfile';
import { setAccessTokenReader } from '../server/request';
import { PushSession } from '../session/PushSession';
import { SignedInSession } from '../session/SignedInSession';
import { SignInGate } from '../session/SignInGate';
import { tokenForServer } from '../session/signInConnection';
import { DialogHost } from '../ui/DialogHost';
import { KeyboardWatch, watchKeyboard } from '../ui/KeyboardWatch';
import { ReadingSession } from '../ui/useReading';
import { MoneyStatusSession } from '../wallet/MoneyStatusSession';
import { RootStack } from './RootStack';
import { SessionExpiry } from './SessionExpiry';
import { UpdateGate } from './UpdateGate';

// Runs at import, before this tree first renders, so its requests find a reader in place. A
// failure that means "no session" passes through tokenForServer unchanged; others become a lost
// connection.
setAccessTokenReader(() => tokenForServer(readAccessToken));

export function AppTree() {
  // Gesture handlers work only below this root, and without flex 1 it would shrink to its content.
  // Touches bubble up to it from the views inside.
  return (
    <GestureHandlerRootView style={{ flex: 1 }} onTouchStart={watchKeyboard}>
      <SafeAreaProvider>
        <UpdateGate>
          <SignInProvider
            appId={buildSettings.privyAppId ?? ''}
            clientId={buildSettings.privyClientId ?? ''}
            serviceUrl={API_BASE}
          >
            <SignedInSession>
              <PushSession />
              <ReadingSession />
              <MoneyStatusSession />
              <GuildBonusSession />
              <SignInGate />
              <SessionExpiry />
              <SignInUi />
              <StatusBar style="dark" />
              <ModerationProvider>
                <RootStack />
              </ModerationProvider>
              <DialogHost />
              <KeyboardWatch />
            </SignedInSession>
          </SignInProvider>
        </UpdateGate>
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}
