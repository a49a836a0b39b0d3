/*
 * Draws the grid of tinted cards that lead to the lists of all markets. Each entry of `CARDS`
 * gives a card its words, its tint and its tilted picture, and its key names the section that a
 * press opens, with "all" as the category.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { router } from 'expo-router';
import { type ImageStyle, StyleSheet, Text, View } from 'react-native';
import { marketListDestination } from '../../markets/marketLists';
import { Image } from '../../ui/Image';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { CARD_SURFACE, colors, fonts, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';

type Card = {
  key: string;
  label: string;
  detail: string;
  /**
   * The number by which React Native knows a bundled image.
   */
  art: number;
  wash: string;
  place: ImageStyle;
};

/**
 * All measures are shares of the card, so the art grows with it. On a card of 180 by 90, a width
 * of 47.5% is 85.5, and a ratio of 0.823 makes the art about 104 high. A top of -32.3% lifts it 29
 * above the edge, where the card cuts it off.
 */
const tilted = (
  width: `${number}%`,
  aspectRatio: number,
  top: `${number}%`,
  right: `${number}%`,
  rotate: string,
): ImageStyle => ({
  position: 'absolute',
  width,
  aspectRatio,
  top,
  right,
  transform: [{ rotate }],
});

/**
 * The keys must be sections that `marketListDestination` knows. The places are set for each
 * picture by itself, as their proportions differ.
 */
const CARDS: Card[] = [
  {
    key: 'trending',
    label: 'Trending',
    detail: 'Popular markets',
    art: murnAssets.searchBrowseTrending,
    wash: '#d9ebfb',
    place: tilted('47.5%', 0.823, '-32.3%', '4.5%', '-14deg'),
  },
  {
    key: 'volume',
    label: 'Volume',
    detail: 'Most traded',
    art: murnAssets.searchBrowseVolume,
    wash: '#fae8d9',
    place: tilted('48.1%', 0.957, '-20.1%', '0.6%', '10deg'),
  },
  {
    key: 'new',
    label: 'Newest',
    detail: 'Recently added',
    art: murnAssets.searchBrowseNewest,
    wash: '#e9e4f7',
    place: tilted('43%', 0.759, '-31.7%', '4.5%', '-12deg'),
  },
  {
    key: 'closing',
    label: 'Closing soon',
    detail: 'Ending first',
    art: murnAssets.searchBrowseClosing,
    wash: '#e8f1d0',
    // Far enough out to leave the longest label its room.
    place: tilted('39.2%', 0.683, '-27.5%', '-10%', '12deg'),
  },
];

/** The ways into all markets. */
export const BrowseCards = () => (
  <View style={styles.grid}>
    {CARDS.map(({ key, label, detail, art, wash, place }) => (
      <InteractionPressable
        key={key}
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityHint={detail}
        onPress={withHaptic(() => router.push(marketListDestination(key, 'all')))}
        style={styles.card}
      >
        <LinearGradient
          colors={[wash, colors.white]}
          start={{ x: 1, y: 0 }}
          end={{ x: 0, y: 1 }}
          style={styles.wash}
        >
          <Image source={art} contentFit="contain" style={place} />
          <Text style={styles.label}>{label}</Text>
        </LinearGradient>
      </InteractionPressable>
    ))}
  </View>
);

/**
 * A basis of 45% puts two cards in a row, and growing fills what the gap leaves. Two cards of at
 * least 140 and the gap of 12 need 292, so a narrower grid has one card in each row.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  card: {
    ...CARD_SURFACE,
    flexGrow: 1,
    flexBasis: '45%',
    minWidth: 140,
    aspectRatio: 2,
    borderRadius: 20,
    backgroundColor: colors.white,
  },
  // Without a padding, of which a phone takes no share when it places the art.
  wash: { flex: 1, justifyContent: 'flex-end', borderRadius: 19, overflow: 'hidden' },
  // Keeps its edge where the art reaches under it.
  label: {
    margin: 12,
    textShadowColor: colors.white,
    textShadowRadius: 6,
    textShadowOffset: { width: 0, height: 0 },
    ...textStyles.button,
    fontFamily: fonts.semibold,
    color: colors.textHigh,
  },
});
