/*
 * Offers a way to turn notifications on, as a row that draws itself only when it is needed. It
 * follows the push access state: where the system can still be asked, the button asks, and
 * otherwise it opens the app's settings.
 */
import { StyleSheet, Text, View } from 'react-native';
import { openAppSettings } from '../platform/appSettings';
import { pushAccess, usePushAccess } from '../push/pushAccess';
import { Icon } from '../ui/Icon';
import { murnAssets } from '../ui/murnAssets';
import { PillButton } from '../ui/PillButton';
import { colors, textStyles } from '../ui/theme';

/** Stands above the inbox while the phone shows none of our notifications. */
export function PushOffer() {
  const access = usePushAccess();
  // Null is treated like "granted", so the row does not show before there is a state to judge by.
  // What passes this line is either "askable" or a state in which only the settings can help.
  if (access === null || access === 'granted') return null;
  return (
    <View style={styles.offer}>
      <Icon source={murnAssets.seBell} size={20} color={colors.textMid} />
      <Text style={styles.text}>Notifications are off</Text>
      {access === 'askable' ? (
        <PillButton
          dark
          label="Turn on"
          spoken="Turn on notifications"
          onPress={() => void pushAccess.ask()}
        />
      ) : (
        <PillButton dark label="Open Settings" onPress={() => void openAppSettings()} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  offer: {
    marginTop: 16,
    marginHorizontal: 16,
    paddingVertical: 12,
    paddingHorizontal: 14,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderRadius: 20,
    backgroundColor: colors.neutral,
  },
  text: { flex: 1, ...textStyles.bodySmall, color: colors.textHigh },
});
