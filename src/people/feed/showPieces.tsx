/*
 * Draws the showy parts of a social screen from plain props: a rail of stories, a strip of
 * numbers, a row of a ranking and a podium. None of them keeps state or reads anything; presses
 * and actions come from the caller. `Name` and `RingedArt` are shared by the rail and the podium,
 * and all take their looks from the one style sheet at the end.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon, type Picture } from '../../ui/Icon';
import { Image } from '../../ui/Image';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { UserAvatar } from '../../ui/UserAvatar';
import { withHaptic } from '../../ui/withHaptic';

/**
 * The rail uses `name` as key, so two portraits in one rail must not share it.
 */
type Portrait = { name: string; art: Picture };

type RailProps = { stories: readonly Portrait[]; onAdd: () => void };

/**
 * The viewer's own place comes first and is the one that can be pressed; the others are plain
 * views.
 */
export const StoryRail = ({ stories, onAdd }: RailProps) => (
  <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.rail}>
    <InteractionPressable
      accessibilityRole="button"
      onPress={withHaptic(onAdd)}
      style={styles.story}
    >
      <UserAvatar size={56} style={styles.addRing} />
      <Name text="Your story" />
    </InteractionPressable>
    {stories.map(({ name, art }) => (
      <View key={name} style={styles.story}>
        <RingedArt art={art} size={56} />
        <Name text={name} />
      </View>
    ))}
  </ScrollView>
);

/**
 * One line, cut off where the slot ends: `maxWidth` holds it to the 64 points of a story.
 */
const Name = ({ text }: { text: string }) => (
  <Text numberOfLines={1} style={styles.name}>
    {text}
  </Text>
);

const RingedArt = ({
  art,
  size,
  plain = false,
}: {
  art: Picture;
  size: number;
  /**
   * Leaves out the brand ring. The ring lies inside `size`, so art of 56 takes up 56 with or
   * without it.
   */
  plain?: boolean;
}) => (
  <Image
    source={art}
    contentFit="cover"
    style={[{ width: size, height: size, borderRadius: size / 2 }, !plain && styles.ring]}
  />
);

/**
 * Each number gets an equal share of the width, whatever its length. Labels serve as keys and must
 * differ.
 */
export const StatStrip = ({ stats }: { stats: readonly { label: string; value: string }[] }) => (
  <View style={styles.strip}>
    {stats.map(({ label, value }) => (
      <View key={label} style={styles.stat}>
        <Text style={styles.value}>{value}</Text>
        <Text style={styles.small}>{label}</Text>
      </View>
    ))}
  </View>
);

type LeaderProps = {
  /**
   * Left out, it takes no room; a rank of 0 would still be drawn.
   */
  rank?: number;
  handle: string;
  stats: string;
  amount?: string;
  /** Sets the row off as a card. */
  highlight?: boolean;
  /** In place of the amount. */
  action?: ReactNode;
};

/**
 * `action` wins over `amount` unless it is null or undefined. A `false` from a condition would
 * therefore leave the end of the row empty, so pass undefined to get the amount.
 */
export const LeaderRow = ({ rank, handle, stats, amount, highlight, action }: LeaderProps) => (
  <View style={[styles.leader, highlight && styles.card]}>
    {rank === undefined ? null : <Text style={styles.small}>{rank}</Text>}
    <UserAvatar />
    <View style={styles.leaderTexts}>
      <Text numberOfLines={1} style={styles.handle}>
        {handle}
      </Text>
      <Text style={styles.small}>{stats}</Text>
    </View>
    {action ?? <Text style={styles.amount}>{amount}</Text>}
  </View>
);

/** From left to right. */
const PLACES = [
  { place: 2, bar: 64 },
  { place: 1, bar: 96 },
  { place: 3, bar: 44 },
];

/** The first three, the first one first. */
export const Podium = ({ top }: { top: readonly Portrait[] }) => (
  <LinearGradient colors={[colors.skyHeroBottom, colors.skyHeroTop]} style={styles.podium}>
    <Image source={murnAssets.coPodiumOverlay} style={[StyleSheet.absoluteFill, styles.overlay]} />
    <Image source={murnAssets.coPodiumSoft} style={[StyleSheet.absoluteFill, styles.soft]} />
    {PLACES.map(({ place, bar }) => {
      // `top` is in order of rank while the slots run 2, 1, 3, so the left slot takes `top[1]` and
      // the middle one `top[0]`.
      const leader = top[place - 1];
      // With fewer than three leaders the empty places go, and the rest share the width: two
      // leaders fill half each.
      if (!leader) return null;
      const isFirst = place === 1;
      return (
        <View key={place} style={styles.slot}>
          {isFirst ? <Icon source={murnAssets.coCrown} size={24} /> : null}
          <RingedArt art={leader.art} size={isFirst ? 72 : 56} plain={!isFirst} />
          <Text style={styles.small}>{place}</Text>
          <Name text={leader.name} />
          <View style={[styles.bar, { height: bar }]} />
        </View>
      );
    })}
  </LinearGradient>
);

/**
 * In `podium`, `flex-end` stands the slots on one floor, so the bar heights of 64, 96 and 44 show
 * as steps. `bar` has to stretch itself, since `slot` centers its children and the bar has no
 * width of its own.
 */
const styles = StyleSheet.create({
  rail: { paddingHorizontal: 16, paddingVertical: 2, gap: 12 },
  story: { width: 64, alignItems: 'center', gap: 4 },
  addRing: { outlineStyle: 'dashed', outlineWidth: 2, outlineColor: colors.textLow },
  ring: { borderWidth: 2, borderColor: colors.brand },
  name: { maxWidth: '100%', ...textStyles.footnote, color: colors.textHigh },
  small: { ...textStyles.footnote, color: colors.textMid },
  strip: { flexDirection: 'row' },
  stat: { flex: 1, alignItems: 'center' },
  value: { ...textStyles.title, color: colors.textHigh },
  leader: { padding: 12, flexDirection: 'row', alignItems: 'center', gap: 12 },
  card: { borderRadius: 16, backgroundColor: colors.white, ...CARD_SURFACE },
  leaderTexts: { flex: 1 },
  handle: { ...textStyles.bodyStrong, color: colors.textHigh },
  amount: { ...textStyles.bodyStrong, color: colors.success },
  podium: {
    height: 260,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: 12,
    overflow: 'hidden',
  },
  overlay: { opacity: 0.6 },
  soft: { opacity: 0.35 },
  slot: { flex: 1, alignItems: 'center' },
  bar: { alignSelf: 'stretch', marginTop: 4, backgroundColor: colors.alphaWhite70 },
});
