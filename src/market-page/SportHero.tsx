/*
 * Draws the top of a game's page: a card with the sky, title, scoreboard and odds chart, then
 * whatever the caller puts below the sky, then the tabs of the game. The parts read the page
 * through usePage, while the teams are worked out once at the top and handed to the scoreboard.
 * Scores of time and the chart's sides come from live sources, with the page's own header or ids
 * filling in where those have nothing.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { HeroChart } from '../markets/HeroChart';
import { HeldSky, HeroSkyFade, HeroSkyWash, heldHeroStyle } from '../markets/HeroSky';
import { HeroTopBar } from '../markets/HeroTopBar';
import { RANGES } from '../markets/heroTables';
import { MarketStatusBadge } from '../markets/MarketStatusBadge';
import { gameBalloons } from '../markets/teams/matchup';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { Segmented } from '../ui/Segmented';
import { CARD_SURFACE, colors, fonts, textStyles } from '../ui/theme';
import { UnderlineTabs } from '../ui/UnderlineTabs';
import { useChart } from './chart';
import { sidesOf } from './chartLines';
import { boardQuestion } from './lineGroups';
import { statusLabel } from './marketResolution';
import { type HeroFrame, usePage } from './page';
import { useLiveView } from './pageLive';
import type { SportHeader, SportTeam } from './pageView';
import { BalloonTeamBlock, TeamBlock } from './TeamBlock';
import { useGameClock } from './useGameClock';
import { useOddsChart } from './useOddsChart';

/** The top of a game's page. */
export function SportHero({
  belowSky,
  skyHold,
  onLayout,
  ...bar
}: HeroFrame & { belowSky: ReactNode }) {
  const { view, game } = usePage();
  const { sport } = view;
  // A page without a sport header gets no hero, not even the content meant for below the sky.
  if (!sport) return null;
  // The board's title comes before the view's, as the order of the teams is taken from it.
  const teams = teamsOf(sport, view.gameKey, game?.board?.title ?? view.title);
  // It takes both teams: with one balloon missing, both fall back to plain blocks and the sticker
  // is shown.
  const hasBalloons = teams.every(({ balloon }) => balloon);
  return (
    <View>
      <View onLayout={onLayout} style={[styles.card, skyHold && heldHeroStyle]}>
        <HeldSky hold={skyHold}>
          <HeroSkyWash />
        </HeldSky>
        {hasBalloons ? null : <Sticker />}
        <HeldSky hold={skyHold}>
          <HeroSkyFade />
        </HeldSky>
        <HeroTopBar {...bar} category={sport.category} />
        <Heading sport={sport} />
        <Scoreboard sport={sport} teams={teams} hasBalloons={hasBalloons} />
        <GameChart />
      </View>
      <View style={styles.positions}>{belowSky}</View>
      <Tabs />
    </View>
  );
}

/** In the order in which the title names them, with their balloons where they are known. */
function teamsOf({ home, away }: SportHeader, gameKey = '', title: string) {
  const known = gameBalloons(gameKey, title);
  // Where art is known it brings the team's name along, replacing the one in the header; otherwise
  // the team passes through unchanged.
  const full = (team: SportTeam, side: 'home' | 'away'): SportTeam => {
    const art = known[side];
    return art ? { ...team, balloon: art.art, name: art.team } : team;
  };
  // Away stands first unless the title names home first. The first of the pair is drawn on the
  // left of the scoreboard.
  const teams = [full(away, 'away'), full(home, 'home')] as const;
  return known.titleFirst === 'home' ? ([teams[1], teams[0]] as const) : teams;
}

function Sticker() {
  // Placed below the safe area: with an inset of 47 it starts at 47 + 119 = 166.
  const { top } = useSafeAreaInsets();
  return (
    <Image
      source={murnAssets.mHeroSticker1}
      contentFit="contain"
      style={[styles.sticker, { top: top + 119 }]}
    />
  );
}

function Heading({ sport }: { sport: SportHeader }) {
  const { view, resolution, game } = usePage();
  // A status takes the place of the live mark, so the two are never shown together.
  const status = statusLabel(view, resolution);
  const { live } = useShownClock(sport);
  // Only the part of the board's title before the first " - " is shown: "A vs B - Totals" gives "A
  // vs B". Without a board, or with nothing before the dash, the header's title is used.
  return (
    <View style={styles.heading}>
      <Text accessibilityRole="header" numberOfLines={2} style={styles.title}>
        {game?.board?.title.split(' - ')[0] || sport.title}
      </Text>
      {status ? <MarketStatusBadge label={status} /> : null}
      {!status && live ? (
        <View style={styles.live}>
          <Text style={styles.liveText}>·</Text>
          <Image source={murnAssets.mLiveDot} contentFit="contain" style={styles.liveDot} />
          <Text style={styles.liveText}>Live</Text>
        </View>
      ) : null}
    </View>
  );
}

/** Until the game's own times are known, those of the header. */
function useShownClock(sport: SportHeader) {
  const clock = useGameClock();
  // The two are swapped whole, never mixed field by field, so period, clock and live mark agree
  // with each other.
  return clock.clock ? clock : sport;
}

type ScoreboardProps = {
  sport: SportHeader;
  teams: readonly [SportTeam, SportTeam];
  hasBalloons: boolean;
};

function Scoreboard({ sport, teams: [left, right], hasBalloons }: ScoreboardProps) {
  const { focused } = usePage();
  const { period, clock } = useShownClock(sport);
  // Both sides get the same kind of block, chosen by hasBalloons; only the balloon kind is
  // animated, and only while the page has focus.
  const block = (team: SportTeam, side: 'left' | 'right') =>
    hasBalloons ? (
      <BalloonTeamBlock team={team} side={side} animate={focused} />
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
}

function GameChart() {
  const { id, view, game, focused } = usePage();
  const { range, onRange } = useChart();
  const odds = useOddsChart();
  const statements = useLiveView((live) => live.statements);
  // The live statements replace those of the view, so the percents in the chart's key move with
  // the market.
  const { first, second } = sidesOf({ ...view, statements });
  // A missing side is left out. One without an id gets the page's id and its place: on page "0xAB"
  // the second side becomes "0xab:1". The place is counted before anything is dropped, so it
  // doesn't shift when the first side is missing.
  const key = [first, second].flatMap((side, place) =>
    side ? [{ ...side, id: side.id ?? `${id.toLowerCase()}:${place}`, value: side.percent }] : [],
  );
  // The whole label must match, in either case: "YES" does, "Yes, by ten" doesn't.
  const isYesNo = key.some(({ label }) => /^(?:yes|no|up|down)$/i.test(label));
  const ownProp = game?.ownProp;
  // The question of the game's own prop, if there is one, heads the chart's key. Otherwise bare
  // labels such as Yes or Up get the line's name or the title, since they don't say what they are
  // about; labels like team names get no heading.
  const subject = ownProp ? boardQuestion(ownProp, game.board?.title ?? '') : undefined;
  // The key is passed only when the odds have a series to go with it.
  return (
    <>
      <HeroChart
        {...odds}
        isRound={false}
        range={range}
        mode={game?.tab?.label}
        chartScope={id.toLowerCase()}
        chartMotionActive={focused}
        chartKey={odds.series ? key : undefined}
        chartKeySubject={subject ?? (isYesNo ? view.lineName || view.title : undefined)}
      />
      <Segmented fit items={RANGES} value={range} onChange={onRange} style={styles.ranges} />
    </>
  );
}

function Tabs() {
  const { game } = usePage();
  // Without a chosen tab there is no value to mark, so the whole bar is left out.
  if (!game?.tab) return null;
  return (
    <UnderlineTabs
      scroll
      items={game.tabs.map(({ label }) => ({ key: label, label }))}
      value={game.tab.label}
      onChange={game.chooseTab}
      style={styles.tabs}
    />
  );
}

/**
 * The card clips its content to the rounded corners, which also cuts off the sticker hanging 34
 * points over the left edge.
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
