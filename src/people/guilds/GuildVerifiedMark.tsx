/*
 * Draws a round check mark, and shows it for a guild once its badges are known to include the
 * verified one; until then there is nothing.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, fonts } from '../../ui/theme';
import { useGuildVerified } from './guildBadges';

type CheckProps = { size?: number };

/**
 * Everything scales with size: 14 gives a radius of 7 and a tick of 8.68. Font scaling is off
 * because larger system text would outgrow the disc.
 */
export function VerifiedCheck({ size = 14 }: CheckProps) {
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel="Murn verified"
      style={[styles.disc, { width: size, height: size, borderRadius: size / 2 }]}
    >
      <Text
        allowFontScaling={false}
        style={[styles.mark, { fontSize: 0.62 * size, lineHeight: size }]}
      >
        ✓
      </Text>
    </View>
  );
}

/** Stands beside the name of a guild that Murn has verified. */
export const GuildVerifiedMark = ({ guildId, size }: CheckProps & { guildId: string }) =>
  useGuildVerified(guildId) ? <VerifiedCheck size={size} /> : null;

const styles = StyleSheet.create({
  disc: { alignItems: 'center', justifyContent: 'center', backgroundColor: colors.blue500 },
  mark: { fontFamily: fonts.bold, color: colors.white },
});
