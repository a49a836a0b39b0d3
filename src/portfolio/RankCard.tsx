/*
 * Draws a card with a weekly rank and percentile over a decorative backdrop, and a button that
 * opens the leaderboard tab. The backdrop is positioned absolutely behind the words, so it takes
 * no part in the layout and the words and button alone decide how far the card grows past its
 * minimum height.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { router } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { PillButton } from '../ui/PillButton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import type { WeeklyRank } from './insightsData';

/**
 * White at zero opacity, because `transparent` is black at zero opacity and can leave a grey band
 * halfway through a fade to white.
 */
const CLEAR_WHITE = 'rgba(255,255,255,0)';

/**
 * The time in the pushed link makes a later press a different address from an earlier one.
 */
export function RankCard({ rank: { n, topPct } }: { rank: WeeklyRank }) {
  return (
    <View style={styles.card}>
      <View {...unspoken} style={StyleSheet.absoluteFill}>
        <Image source={murnAssets.inRankSky} contentFit="cover" style={styles.sky} />
        <LinearGradient colors={[CLEAR_WHITE, colors.white]} style={styles.sky} />
        <Image source={murnAssets.inRankArt} contentFit="contain" style={styles.art} />
      </View>
      <Text style={styles.title}>You’re ranked #{n} this week</Text>
      <Text style={styles.text}>Top {topPct}% of traders</Text>
      <PillButton
        dark
        chevron
        label="View leaderboard"
        onPress={() => router.push(`/community?tab=leaderboard&at=${Date.now()}`)}
        style={styles.button}
      />
    </View>
  );
}

/**
 * The art is 128 wide and stands 4 from the edge, so it fills 132 of the 136 points of right
 * padding and the words stay clear of it.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    padding: 16,
    paddingRight: 136,
    minHeight: 148,
    justifyContent: 'center',
    gap: 4,
    borderRadius: 24,
    overflow: 'hidden',
    backgroundColor: colors.white,
  },
  sky: { position: 'absolute', top: 0, left: 0, right: 0, height: 148 },
  art: { position: 'absolute', right: 4, top: 10, width: 128, height: 128 },
  title: { ...textStyles.heading, color: colors.textHigh },
  text: { ...textStyles.bodySmall, color: colors.slate600 },
  button: { marginTop: 8, alignSelf: 'flex-start' },
});
