/*
 * Holds the app back until its font faces have loaded, then draws AppTree; a failed load gives a
 * notice with a retry button instead. The splash screen stays until either is known.
 */
import { BeVietnamPro_400Regular } from '@expo-google-fonts/be-vietnam-pro/400Regular';
import { BeVietnamPro_500Medium } from '@expo-google-fonts/be-vietnam-pro/500Medium';
import { BeVietnamPro_600SemiBold } from '@expo-google-fonts/be-vietnam-pro/600SemiBold';
import { BeVietnamPro_700Bold } from '@expo-google-fonts/be-vietnam-pro/700Bold';
import { useFonts } from 'expo-font';
import * as SplashScreen from 'expo-splash-screen';
import { useEffect } from 'react';
import { AppTree } from './AppTree';
import { FullScreenNotice } from './FullScreenNotice';

const faces = {
  BeVietnamPro_400Regular,
  BeVietnamPro_500Medium,
  BeVietnamPro_600SemiBold,
  BeVietnamPro_700Bold,
};

export function FontGate({ onRetry }: { onRetry: () => void }) {
  const [loaded, error] = useFonts(faces);

  useEffect(() => {
    // Hidden on an error too, or the notice would stay covered by the splash screen.
    if (loaded || error) SplashScreen.hideAsync().catch(() => undefined);
  }, [loaded, error]);

  if (loaded) return <AppTree />;
  // Neither loaded nor failed yet: the splash screen is still up.
  if (!error) return null;
  return (
    <FullScreenNotice
      title="Murn couldn’t finish loading"
      body="The app’s fonts could not be loaded. Try again to open Murn."
      action="Retry"
      actionLabel="Retry loading Murn"
      onPress={onRetry}
    />
  );
}
