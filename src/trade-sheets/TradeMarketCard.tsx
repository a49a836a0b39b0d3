/*
 * Shows the market that a trade is about: a picture, the title, and where given a subtitle and a
 * badge with the chosen side. The side's text is shown as it comes; whether the badge is red or
 * green depends on `isNo`, which is read from that text if the caller doesn't say.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { MarketImage } from '../markets/MarketImage';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';

type Props = {
  title: string;
  subtitle?: string | null;
  /**
   * Empty or null draws no badge. "No" and " no, later" count as a no and turn the badge red;
   * "Nobody" and "Noël" don't, as a letter follows the "no".
   */
  side?: string | null;
  /** Left out: read from `side`. */
  isNo?: boolean;
  imageUrl?: string | null;
  /**
   * 0 counts as no thumb when the background is chosen: without an `imageUrl` the card then gets
   * the mint gradient, not the sky.
   */
  thumb?: number;
  category?: string | null;
};

const SKY = ['#4691de', '#86baeb'] as const;
const MINT = ['#e5f4ed', '#d8ece3'] as const;

/** "No" as a word of its own, in any alphabet: not the beginning of a name such as Noël. */
const saysNo = (side: string): boolean => /^\s*no(?![\p{L}\p{M}\p{N}_])/iu.test(side);

/**
 * The props are plain strings, numbers and booleans, so `memo` compares them by value and skips
 * renders that would look the same. `side` has to stay ahead of `isNo` in the list, because the
 * default of `isNo` reads it. That default applies only to `undefined`: an explicit false stays
 * green even for "No".
 */
export const TradeMarketCard = memo(function TradeMarketCard({
  title,
  subtitle,
  side,
  isNo = saysNo(side ?? ''),
  imageUrl,
  thumb,
  category,
}: Props) {
  return (
    <View style={styles.card}>
      <LinearGradient colors={imageUrl || thumb ? SKY : MINT} style={styles.thumb}>
        <MarketImage
          uri={imageUrl}
          thumb={thumb}
          category={category}
          style={styles.picture}
          bundledStyle={styles.bundled}
        />
      </LinearGradient>
      <View style={styles.text}>
        <Text numberOfLines={3} style={styles.title}>
          {title}
        </Text>
        {subtitle ? (
          <Text numberOfLines={2} style={styles.subtitle}>
            {subtitle}
          </Text>
        ) : null}
        {side ? (
          <View style={[styles.badge, isNo && styles.noBadge]}>
            <Text numberOfLines={1} style={[styles.side, isNo && styles.noSide]}>
              {side}
            </Text>
          </View>
        ) : null}
      </View>
    </View>
  );
});

/**
 * `bundled` is larger than the 80 by 80 thumb on purpose. Its left of -11.25 is (80 - 102.5) / 2,
 * which centres it sideways; its top of -7.5 sits 3.75 higher than centred. The thumb's hidden
 * overflow cuts off what stands out.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    minHeight: 104,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 11,
    borderRadius: 28,
    backgroundColor: colors.white,
  },
  thumb: { width: 80, height: 80, borderRadius: 20, overflow: 'hidden' },
  picture: { width: 80, height: 80 },
  bundled: {
    position: 'absolute',
    width: 102.5,
    height: 87.5,
    left: -11.25,
    top: -7.5,
    transform: [{ rotate: '30.15deg' }],
  },
  text: { flex: 1, alignItems: 'flex-start', gap: 4 },
  title: { ...textStyles.bodySmallStrong, color: colors.textMid },
  subtitle: { ...textStyles.bodyStrong, color: colors.textHigh },
  badge: {
    maxWidth: '100%',
    marginTop: 2,
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 8,
    backgroundColor: colors.green100,
  },
  noBadge: { backgroundColor: colors.red100 },
  side: { ...textStyles.captionStrong, color: colors.greenText },
  noSide: { color: colors.redText },
});
