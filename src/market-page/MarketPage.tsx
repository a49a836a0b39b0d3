/*
 * Shows one market's page once the sign-in state is ready, going from skeleton to loaded page or
 * to a failure with a retry. The market record from useMarketDetail is the single source for the
 * loaded page: outcome order, statements, chart lines, coin and standing are derived from it on
 * each render and handed down to the hero and the outcome list. A running round changes what is
 * read, as it replaces the coin price and the holders with its own live data. Range, scroll
 * position and opening order are local state and last as long as the component stays mounted.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { Animated, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MarketHeroSky } from '../markets/HeroSky';
import type { Range } from '../markets/heroTables';
import { MarketHero } from '../markets/MarketHero';
import { MarketResolutionNotice } from '../markets/MarketResolutionNotice';
import { MatchedVenues } from '../markets/MatchedVenues';
import { copyText } from '../platform/clipboard';
import { showDialog } from '../platform/dialogs';
import { shareText } from '../platform/share';
import { usePushSession } from '../push/session';
import { getCryptoSpot, getMarketHolders } from '../server/endpoints/markets';
import type { CryptoSpot, MarketDetail } from '../server/records/markets';
import { discoveryStyles } from '../ui/discoveryStyles';
import { FadeInOver } from '../ui/FadeInOver';
import { goBack } from '../ui/goBack';
import { HomeRefreshScrollView } from '../ui/HomeRefreshScrollView';
import { PageHeader } from '../ui/PageHeader';
import { PillButton } from '../ui/PillButton';
import { colors, fonts } from '../ui/theme';
import { tradersOf } from './holders';
import { MarketOutcomes } from './MarketOutcomes';
import { MarketSkeleton } from './MarketSkeleton';
import { MarketTalk } from './MarketTalk';
import { byChance, coinOf, inOrderOf, standingOf, statementsOf, volumeText } from './marketView';
import { useMarketDetail } from './useMarketDetail';
import { useMarketLines } from './useMarketLines';
import { useReading } from './useReading';
import { useRound } from './useRound';

const SPOT_EVERY_MS = 60_000;

const buy = () => router.push('/trade/buy');

export function MarketPage() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { auth } = usePushSession();
  // What is read and shown belongs to who is signed in.
  if (!auth.ready) return <MarketSkeleton onBack={goBack} />;
  // A change of market or of auth.version gives a new key, which remounts everything below and
  // drops its state. The id is lower-cased in the key alone, so another spelling of the same id
  // keeps the page.
  return <Market key={`${id.toLowerCase()}:${auth.version}`} id={id} />;
}

function Market({ id }: { id: string }) {
  const { market, error, busy, again } = useMarketDetail(id);
  // Fixed at mount: null if the market was there on the first render, otherwise the time at which
  // waiting began.
  const [loadingSince] = useState(() => (market ? null : Date.now()));
  // Checked before the error, so a failed refresh keeps the page on screen and just marks it as
  // outdated.
  if (market) {
    return (
      <FadeInOver
        background="#ffffff"
        loadingSince={loadingSince}
        renderUnder={() => <MarketSkeleton onBack={goBack} />}
      >
        <LoadedMarket market={market} isOutdated={error !== undefined} onRefresh={again} />
      </FadeInOver>
    );
  }
  // An error with a retry under way falls back to the skeleton; the failure view waits until
  // nothing is busy.
  if (!error || busy) return <MarketSkeleton onBack={goBack} />;
  return (
    <View style={discoveryStyles.canvas}>
      <PageHeader transparent onBack={goBack} />
      <View style={styles.failure}>
        <Text style={styles.failureText}>Couldn’t load this market.</Text>
        <PillButton label="Try again" onPress={again} />
      </View>
    </View>
  );
}

type LoadedProps = { market: MarketDetail; isOutdated: boolean; onRefresh: () => void };

/**
 * Several states here take their first value from the market and don't follow it later, so another
 * market needs a new mount, which the key in MarketPage brings about.
 */
function LoadedMarket({ market, isOutdated, onRefresh }: LoadedProps) {
  const { conditionId, question } = market;
  const { width } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  // Held in state so that every render uses the same animated value; a new one would lose the
  // scroll position and the link to skyHold.
  const [scrollY] = useState(() => new Animated.Value(0));
  // Passes a pull below the top through and stops at zero: the left side extends by default, so
  // -40 gives -40, while 120 is clamped to 0.
  const [skyHold] = useState(() =>
    scrollY.interpolate({ inputRange: [-1, 0], outputRange: [-1, 0], extrapolateRight: 'clamp' }),
  );
  // Zero until the hero has been laid out, and no sky is drawn before then, as its height must
  // match the hero's.
  const [heroHeight, setHeroHeight] = useState(0);
  // The status is read at mount only, so a market that resolves while open keeps the range that
  // was chosen.
  const [range, setRange] = useState<Range>(market.status === 'resolved' ? 'Max' : '1W');

  const round = useRound(market);
  // Ranked once at mount. While the market is open, later refreshes are arranged from this list
  // instead of being ranked again; with any other status the current outcomes are ranked on each
  // render.
  const [opened] = useState(() => byChance(market.outcomes));
  const outcomes =
    market.status === 'open' ? inOrderOf(opened, market.outcomes) : byChance(market.outcomes);
  const statements = statementsOf(market, outcomes);
  // A round overrides the chosen range without changing it, so the choice is still there when the
  // round is gone.
  const lines = useMarketLines(market, statements, round ? 'Live' : range);
  // Left undefined during a round, which makes the spot key null and leaves the hero without a
  // price from here. The hero takes round's fields after those of lines and after price and range,
  // so where names coincide the round's value wins.
  const coin = round ? undefined : coinOf(market);
  const spot = useReading(coin ?? null, () => getCryptoSpot(coin ?? ''), {
    everyMs: SPOT_EVERY_MS,
  });
  const holders = useReading(round ? null : conditionId, (signal) =>
    getMarketHolders(conditionId, 5, signal),
  );
  const { statusLabel, notice } = standingOf(market);
  // The id is encoded so that a slash or a question mark in it can't split the path.
  const link = `murn://market/${encodeURIComponent(conditionId)}`;

  return (
    <HomeRefreshScrollView
      width={width}
      refreshOffset={top}
      refreshing={false}
      onRefresh={onRefresh}
      scrollY={scrollY}
      paddingBottom={bottom + 16}
      background={
        heroHeight > 0 ? <MarketHeroSky cryptoBinary={round !== null} height={heroHeight} /> : null
      }
    >
      <MarketHero
        category={market.category ?? 'Markets'}
        title={question}
        volume={volumeText(market)}
        venues={market.venues}
        statusLabel={statusLabel}
        statements={statements}
        price={coin && spotPrice(spot.value)}
        traders={tradersOf(holders.value)}
        range={range}
        onRange={setRange}
        chartScope={conditionId}
        {...lines}
        {...round}
        skyHold={skyHold}
        onLayout={({ nativeEvent }) => setHeroHeight(nativeEvent.layout.height)}
        onBack={goBack}
        onCopy={() => copyLink(link)}
        onShare={() => share(`${question}\n${link}`)}
      />
      <View style={styles.sections}>
        {isOutdated ? (
          <View style={styles.outdated}>
            <Text style={styles.outdatedText}>Market updates are unavailable.</Text>
            <PillButton label="Try again" onPress={onRefresh} />
          </View>
        ) : null}
        {market.outcomes.some(({ matchStatus }) => matchStatus) ? null : (
          <MatchedVenues matches={market} />
        )}
        <View style={styles.outcomes}>
          {notice ? <MarketResolutionNotice {...notice} /> : null}
          <MarketOutcomes market={market} outcomes={outcomes} statements={statements} onBuy={buy} />
        </View>
        <MarketTalk conditionId={conditionId} />
      </View>
    </HomeRefreshScrollView>
  );
}

function spotPrice(spot: CryptoSpot | undefined) {
  // Reached for coin markets alone. Until a spot has arrived, or if it can't be read, the hero
  // gets words in place of a number.
  if (!spot) return { value: 'Price unavailable' };
  const digits = { minimumFractionDigits: 2, maximumFractionDigits: 2 };
  const { usd, changePct } = spot;
  // 64250.5 becomes "$64,250.50". A rise of 1.234 becomes "+1.23%"; a fall brings its own minus
  // from toFixed, and zero gets no sign. A null change leaves the figure out, while the price
  // stays.
  return {
    value: `$${usd.toLocaleString('en-US', digits)}`,
    change: changePct === null ? undefined : `${changePct > 0 ? '+' : ''}${changePct.toFixed(2)}%`,
    changeLabel: 'Coinbase 24h',
  };
}

async function copyLink(link: string) {
  try {
    // Awaited inside the try, so a rejected copy ends in the catch and the success dialog is
    // skipped.
    await copyText(link);
    showDialog({ title: 'Link copied', message: 'The market link is ready to paste.' });
  } catch {
    showDialog({ title: 'Could not copy', message: 'Please try again.' });
  }
}

/**
 * The promise is handled here because the hero's onShare handler doesn't wait for it.
 */
const share = (text: string) =>
  shareText(text).catch(() =>
    showDialog({ title: 'Could not share', message: 'Please try again.' }),
  );

const styles = StyleSheet.create({
  sections: { padding: 16, gap: 32 },
  outcomes: { gap: 12 },
  outdated: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  outdatedText: {
    flexShrink: 1,
    fontFamily: fonts.regular,
    fontSize: 14,
    lineHeight: 20,
    color: colors.textMid,
  },
  failure: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 16,
    paddingBottom: 88,
  },
  failureText: { fontFamily: fonts.medium, fontSize: 16, lineHeight: 22, color: colors.textMid },
});
