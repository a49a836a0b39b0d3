/*
 * Stacks the top of a game's page: a card with sky, top bar, heading, scoreboard, chart and
 * ranges, then a slot for extra content, then the tabs. The selected tab is also the chart's mode,
 * so tabs and chart stay in step through `statTab`. Selections are not stored here; they leave
 * through `onStatTab` and `onRange` and must come back as props. `motionActive` governs both the
 * team balloons and the chart.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { HeldSky, HeroSkyFade, HeroSkyWash, heldHeroStyle } from '../../markets/HeroSky';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { Segmented } from '../../ui/Segmented';
import { CARD_SURFACE, colors, fonts, textStyles } from '../../ui/theme';
import { UnderlineTabs } from '../../ui/UnderlineTabs';
import { HeroChart, type HeroChartProps } from '../chart/HeroChart';
import type { HeroFrame } from '../page';
import type { SportTeam } from '../pageView';
import { HeroTopBar } from './HeroTopBar';
import { RANGES, type Range } from './heroTables';
import { MarketStatusBadge } from './MarketStatusBadge';
import { BalloonTeamBlock, TeamBlock } from './TeamBlock';

/**
 * `live` counts as true when left out, so a caller must pass false to hide the mark.
 */
type HeadingProps = { title: string; live?: boolean; statusLabel?: string };

type ScoreboardProps = {
  home: SportTeam;
  away: SportTeam;
  /** The team that the title names first stands on the left. */
  titleFirst?: 'home' | 'away';
  period: string;
  clock: string;
  /**
   * Left out, it means that motion is on.
   */
  motionActive?: boolean;
};

/**
 * Without `statTab` the first of `statLines` is selected. The labels double as keys, so they must
 * differ.
 */
type TabsProps = {
  statLines?: readonly string[];
  statTab?: string;
  onStatTab?: (label: string) => void;
};

/**
 * The sets are merged flat, and the component picks out the named props; the rest goes to the
 * chart.
 */
export type SportHeroProps = HeroFrame &
  HeadingProps &
  ScoreboardProps &
  TabsProps &
  HeroChartProps & {
    category: string;
    range: Range;
    onRange: (range: Range) => void;
    /** Between the hero and its tabs. */
    belowSky?: ReactNode;
  };

/** The top of a game's page. It shows what it is given and decides nothing about the game. */
export function SportHero({
  category,
  title,
  live,
  statusLabel,
  home,
  away,
  titleFirst,
  period,
  clock,
  motionActive = true,
  statLines,
  statTab = statLines?.[0],
  onStatTab,
  range,
  onRange,
  belowSky,
  skyHold,
  onLayout,
  onBack,
  onCopy,
  onShare,
  ...chart
}: SportHeroProps) {
  // `onLayout` sits on the card, so the reported height leaves out `belowSky` and the tabs. Both
  // stand outside the card because its hidden overflow would clip whatever reaches past its edge.
  // The sticker is drawn unless both teams have balloons. The chart's own props are spread first,
  // so the range, mode and motion given here win.
  return (
    <View>
      <View onLayout={onLayout} style={[styles.card, skyHold && heldHeroStyle]}>
        <HeldSky hold={skyHold}>
          <HeroSkyWash />
        </HeldSky>
        {home.balloon && away.balloon ? null : <Sticker />}
        <HeldSky hold={skyHold}>
          <HeroSkyFade />
        </HeldSky>
        <HeroTopBar category={category} onBack={onBack} onCopy={onCopy} onShare={onShare} />
        <Heading title={title} live={live} statusLabel={statusLabel} />
        <Scoreboard
          home={home}
          away={away}
          titleFirst={titleFirst}
          period={period}
          clock={clock}
          motionActive={motionActive}
        />
        <HeroChart
          {...chart}
          isRound={false}
          range={range}
          mode={statTab}
          chartMotionActive={motionActive}
        />
        <Segmented fit items={RANGES} value={range} onChange={onRange} style={styles.ranges} />
      </View>
      <View style={styles.positions}>{belowSky}</View>
      <Tabs statLines={statLines} statTab={statTab} onStatTab={onStatTab} />
    </View>
  );
}

/**
 * A component of its own, so the inset is read only when the sticker is shown. With a top inset of
 * 47 it sits at 166.
 */
function Sticker() {
  const { top } = useSafeAreaInsets();
  return (
    <Image
      source={murnAssets.mHeroSticker1}
      contentFit="contain"
      style={[styles.sticker, { top: top + 119 }]}
    />
  );
}

/**
 * A status label takes the place of the live mark, so the two never appear together. The title may
 * shrink and wrap to two lines, which leaves room for either.
 */
const Heading = ({ title, live = true, statusLabel }: HeadingProps) => (
  <View style={styles.heading}>
    <Text accessibilityRole="header" numberOfLines={2} style={styles.title}>
      {title}
    </Text>
    {statusLabel ? <MarketStatusBadge label={statusLabel} /> : null}
    {!statusLabel && live ? (
      <View style={styles.live}>
        <Text style={styles.liveText}>·</Text>
        <Image source={murnAssets.mLiveDot} contentFit="contain" style={styles.liveDot} />
        <Text style={styles.liveText}>Live</Text>
      </View>
    ) : null}
  </View>
);

/**
 * The memo compares `home` and `away` by reference, so teams rebuilt on each render defeat it. A
 * new `clock` text renders the whole board again.
 */
const Scoreboard = memo(function Scoreboard({
  home,
  away,
  titleFirst = 'away',
  period,
  clock,
  motionActive = true,
}: ScoreboardProps) {
  // Both teams need a balloon. If just one has it, both fall back to the plain block, so the two
  // sides match.
  const hasBalloons = Boolean(home.balloon && away.balloon);
  // Without `titleFirst` the away team stands on the left; "home" swaps the two.
  const [left, right] = titleFirst === 'home' ? [home, away] : [away, home];
  // Called as a function and not used as a tag: a component defined inside the render would be a
  // new type each time, and React would remount both teams whenever the clock changes.
  const block = (team: SportTeam, side: 'left' | 'right') =>
    hasBalloons ? (
      <BalloonTeamBlock team={team} side={side} animate={motionActive} />
    ) : (
      <TeamBlock team={team} side={side} />
    );
  return (
    <View style={[styles.scoreboard, hasBalloons && styles.tallScoreboard]}>
      {block(left, 'left')}
      <View style={styles.clock}>
        <Text style={styles.period}>{period}</Text>
        <Text style={styles.time}>{clock}</Text>
      </View>
      {block(right, 'right')}
    </View>
  );
});

const Tabs = memo(function Tabs({ statLines, statTab, onStatTab = () => undefined }: TabsProps) {
  // An empty `statLines` also ends here, since its first entry, the default for `statTab`, is
  // undefined.
  if (!statLines || !statTab) return null;
  return (
    <UnderlineTabs
      scroll
      items={statLines.map((label) => ({ key: label, label }))}
      value={statTab}
      onChange={onStatTab}
      style={styles.tabs}
    />
  );
});

/**
 * Balloons raise the board's minimum height from 88 to 128. The clock's minimum width of 84 and
 * its tabular digits keep the teams from shifting as the time changes.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    alignSelf: 'stretch',
    paddingBottom: 16,
    overflow: 'hidden',
    borderRadius: 32,
  },
  sticker: {
    position: 'absolute',
    left: -34,
    width: 99,
    height: 99,
    opacity: 0.4,
    pointerEvents: 'none',
    transform: [{ rotate: '-17.58deg' }],
  },
  heading: {
    paddingHorizontal: 16,
    paddingTop: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
  },
  title: { flexShrink: 1, ...textStyles.title, letterSpacing: -0.6, color: colors.textHigh },
  live: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  liveDot: { width: 8, height: 8 },
  liveText: { ...textStyles.label, color: '#00c950' },
  scoreboard: {
    minHeight: 88,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  tallScoreboard: { minHeight: 128 },
  clock: { alignItems: 'center', minWidth: 84 },
  period: { ...textStyles.caption, color: colors.textMid },
  time: {
    ...textStyles.heading,
    fontFamily: fonts.semibold,
    fontVariant: ['tabular-nums'],
    color: colors.textHigh,
  },
  ranges: { alignSelf: 'center' },
  positions: { marginHorizontal: 16 },
  tabs: { marginTop: 12 },
});
