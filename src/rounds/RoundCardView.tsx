/*
 * Draws one round of a coin as a card: name, status, countdown, price against target, chart and
 * times. The view first works out from nowMs which round should be running, drops a market or
 * bucket that belongs to another, and derives each word and flag from what is left. Those go as
 * plain values to memoized parts, so a new nowMs redraws only the parts whose values changed. It
 * loads nothing itself; the data, the clock and retry come in through the props.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useRef } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { dateText } from '../lib/dateText';
import { sameText } from '../lib/sameText';
import { AnimatedMarketPrice } from '../markets/AnimatedMarketPrice';
import { type CoinSymbol, FIVE_MINUTE_THEMES } from '../markets/coins';
import { MARKET_CARD_WIDTH } from '../markets/MarketCard';
import { VALUE_FIT } from '../markets/textFit';
import { FitText } from '../ui/FitText';
import { Pressable } from '../ui/Pressable';
import { CARD_SURFACE, colors, marketCardTheme, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { BitcoinChart } from './BitcoinChart';
import { CoinMark } from './CoinMark';
import { ROUND_LENGTH_LABEL, type RoundLength } from './roundLengths';
import { formatRoundCountdown, roundSecondsLeft, roundWindow } from './roundRules';
import { usd } from './usd';
import type { UpDownRound } from './useUpDownRound';

const GREEN = '#087b45';
const RED = '#c74550';
/** Keeps arrows from turning into pictures. */
const AS_TEXT = '\uFE0E';

/**
 * The oldest a price may be, in milliseconds, and still count as live; the limit itself is
 * included.
 */
const FRESH_MS = 20_000;
/**
 * At this many seconds or fewer the countdown turns red.
 */
const URGENT_SECONDS = 30;
/**
 * How long the loading line outlives the last render that was loading.
 */
const PULSE_ON_MS = 3_000;

/**
 * The round's whole state is spread into the props, beside the few settings that are the card's
 * own.
 */
type Props = UpDownRound & {
  coin?: CoinSymbol;
  length?: RoundLength;
  /** On screen, in front of the person. */
  active?: boolean;
  motion?: boolean;
  onOpenMarket: () => void;
  style?: StyleProp<ViewStyle>;
};

/** A coin's round as it runs. Each second draws anew only what it changes. */
export function BtcFiveMinuteCardView({
  coin = 'BTC',
  length = '5m',
  active = true,
  motion = true,
  nowMs,
  status,
  refreshing,
  graphLoading,
  retryAtMs,
  retry,
  onOpenMarket,
  style,
  ...state
}: Props) {
  const { name, tint } = FIVE_MINUTE_THEMES[coin];
  // Computed from the clock and not from the market, so the card moves on to the next round the
  // moment the time comes, even if state still holds the last one.
  const { slug, startMs, endMs } = roundWindow(coin, length, nowMs);
  // Both the slug and the closing time must agree; otherwise the market counts as not found, and
  // the card can't be opened.
  const isNow = state.market?.slug === slug && state.market.closesAtMs === endMs;
  const market = isNow ? state.market : null;
  // Prices need the same market and the same window. Without this, the last round's points and
  // opening price would stand under the new round's times.
  const isItsBucket =
    sameText(state.bucket?.conditionId, market?.conditionId) &&
    state.bucket?.startMs === startMs &&
    state.bucket.endMs === endMs;
  const bucket = isItsBucket ? state.bucket : null;

  // The last point is taken as the newest, so the points must be in order of time.
  const latest = bucket?.points.at(-1);
  // With no point the age is infinite, which fails the freshness test below without a case of its
  // own.
  const age = latest ? nowMs - latest.atMs : Number.POSITIVE_INFINITY;
  // A price stamped later than nowMs has a negative age and isn't fresh either.
  const fresh = active && age >= 0 && age <= FRESH_MS;
  const failed = status === 'error';
  const waiting = status === 'loading' || graphLoading || refreshing;
  // Without a market the card counts as loading even if no request is running; with one, only
  // while something is awaited. A price or an error ends it.
  const isLoading = active && !latest && !failed && (!market || waiting);
  // The hook comes first in the chain so that it runs on every render, as React requires. The
  // checks after it cut the lingering short once a price, an error or a pause arrives.
  const pulses = useLingering(isLoading, slug, nowMs) && active && !latest && !failed;
  // Offered after an error, even if a price is still shown, or when the market is known but
  // nothing is awaited and no price came.
  const offersRetry = failed || (market !== null && !latest && !waiting);
  // While it is false the press is disabled, yet the retry inside the chart has a handler of its
  // own.
  const canOpen = market !== null && active;
  const { spoken } = ROUND_LENGTH_LABEL[length];

  return (
    <Pressable
      accessible={!offersRetry}
      // A button that holds another one would hide it.
      accessibilityRole={offersRetry ? undefined : 'button'}
      accessibilityLabel={`View ${name} ${spoken} market`}
      accessibilityHint="Opens market details and trading options"
      disabled={!canOpen}
      onPress={onOpenMarket}
      style={({ pressed }) => [styles.card, style, pressed && styles.pressed]}
    >
      <LinearGradient
        colors={[tint, colors.white]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={styles.surface}
      />
      <View style={styles.head}>
        <Coin coin={coin} length={length} />
        <View style={styles.state}>
          <Status
            word={statusWord({ active, fresh, failed, hasPrice: latest !== undefined })}
            fresh={fresh}
          />
          <Countdown seconds={roundSecondsLeft(endMs, nowMs)} />
        </View>
      </View>
      <Prices
        coin={coin}
        price={latest?.usd}
        openPrice={bucket?.openPrice}
        fresh={fresh}
        scope={slug}
      />
      <BitcoinChart
        coin={coin}
        bucket={bucket}
        fresh={fresh}
        active={active}
        motion={motion}
        emptyLabel={emptyLabel({ name, failed, waiting, isFound: market !== null })}
        loading={pulses}
        onRetry={offersRetry ? retry : undefined}
        retryBlocked={retryAtMs !== null && nowMs < retryAtMs}
      />
      <View style={styles.foot}>
        <Times startMs={startMs} endMs={endMs} />
        {latest ? (
          <Text style={styles.note}>{Math.max(0, Math.floor(age / 1000))}s ago</Text>
        ) : null}
      </View>
    </Pressable>
  );
}

/** Still true for a moment after the loading of a round has ended, so that the line doesn't flicker. */
function useLingering(isLoading: boolean, slug: string, nowMs: number): boolean {
  // A ref and not state, for writing it must not cause another render; the passing of nowMs brings
  // the next look.
  const last = useRef({ slug: '', atMs: 0 });
  // Each loading render moves the mark forward. If the last was at 10,000 ms, the result holds
  // through 13,000 and is false at 14,000; another slug ends it at once.
  if (isLoading) last.current = { slug, atMs: nowMs };
  return last.current.slug === slug && nowMs - last.current.atMs <= PULSE_ON_MS;
}

type Facts = { active: boolean; fresh: boolean; failed: boolean; hasPrice: boolean };

/**
 * The order decides: a pause hides everything else, and a price at hand wins over an error, so a
 * failed round with an old price reads Delayed, not Offline.
 */
function statusWord({ active, fresh, failed, hasPrice }: Facts): string {
  if (!active) return 'Paused';
  if (fresh) return 'Live';
  if (hasPrice) return 'Delayed';
  return failed ? 'Offline' : 'Connecting';
}

type Wait = { name: string; failed: boolean; waiting: boolean; isFound: boolean };

/**
 * An error comes before a missing market, as both can hold at once and only the error's words tell
 * of trying again.
 */
function emptyLabel({ name, failed, waiting, isFound }: Wait): string {
  if (failed) return 'Live round unavailable. Try again shortly.';
  if (!isFound) return 'Finding the current round…';
  return waiting ? `Connecting to ${name} prices…` : 'Waiting for price data…';
}

/**
 * Coin and length stay the same while a round runs, so the gradient and the mark are spared the
 * redraw of each second.
 */
const Coin = memo(function Coin({ coin, length }: { coin: CoinSymbol; length: RoundLength }) {
  const { name, tile } = FIVE_MINUTE_THEMES[coin];
  return (
    <View style={styles.coin}>
      <LinearGradient colors={tile} start={{ x: 0, y: 0 }} end={{ x: 1, y: 1 }} style={styles.tile}>
        <CoinMark coin={coin} />
      </LinearGradient>
      <View style={styles.names}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text numberOfLines={1} style={styles.note}>
          Up or Down · {ROUND_LENGTH_LABEL[length].card}
        </Text>
      </View>
    </View>
  );
});

/**
 * Takes the finished word and not the clock, so it draws again only when the status turns.
 */
const Status = memo(function Status({ word, fresh }: { word: string; fresh: boolean }) {
  return (
    <View style={styles.status}>
      <View style={[styles.dot, fresh && styles.freshDot]} />
      <Text style={[styles.statusText, fresh && styles.above]}>{word}</Text>
    </View>
  );
});

/**
 * Hours are named only when there are any: 3725 gives "1 hour 2 minutes 5 seconds left", and 61
 * gives "1 minutes 1 seconds left".
 */
function spokenTime(seconds: number): string {
  const hours = Math.floor(seconds / 3600);
  const lead = hours > 0 ? `${hours} ${hours === 1 ? 'hour' : 'hours'} ` : '';
  return `${lead}${Math.floor(seconds / 60) % 60} minutes ${seconds % 60} seconds left`;
}

/**
 * The outer view is the one accessible element and speaks the time in words; the short text inside
 * is spread with unspoken.
 */
const Countdown = memo(function Countdown({ seconds }: { seconds: number }) {
  const isUrgent = seconds <= URGENT_SECONDS;
  return (
    <View
      accessible
      accessibilityLabel={spokenTime(seconds)}
      style={[styles.countdown, isUrgent && styles.urgent]}
    >
      <Text {...unspoken} style={[styles.countdownText, isUrgent && styles.below]}>
        {formatRoundCountdown(seconds)} left
      </Text>
    </View>
  );
});

type PricesProps = {
  coin: CoinSymbol;
  price?: number;
  openPrice?: number | null;
  fresh: boolean;
  /** Names the round, so that no price slides into that of another. */
  scope: string;
};

/**
 * Its props are plain values, so memo's shallow comparison holds and a passing second alone
 * doesn't draw it.
 */
const Prices = memo(function Prices({ coin, price, openPrice, fresh, scope }: PricesProps) {
  const { name, digits } = FIVE_MINUTE_THEMES[coin];
  // A missing or zero price on either side gives null, and the plain name stands in for the
  // comparison. With 104 against an opening price of 100 the difference is 4, shown as above.
  const difference = price && openPrice ? price - openPrice : null;
  // No difference at all counts as above, so the text is green with an upward arrow.
  const isAbove = difference !== null && difference >= 0;
  const arrow = `${isAbove ? '↗' : '↘'}${AS_TEXT}`;
  return (
    <View style={styles.prices}>
      <View style={[styles.price, !fresh && styles.dimmed]}>
        <AnimatedMarketPrice
          value={usd(price, digits)}
          scopeKey={scope}
          maxFontSizeMultiplier={1}
          style={styles.figure}
        />
        {difference === null ? (
          <Text style={styles.note}>{name} price</Text>
        ) : (
          <Text
            numberOfLines={2}
            style={[styles.difference, isAbove ? styles.above : styles.below]}
          >
            {arrow} {usd(Math.abs(difference), digits)} {isAbove ? 'above' : 'below'} target
          </Text>
        )}
      </View>
      <View style={styles.target}>
        <Text style={styles.heading}>PRICE TO BEAT</Text>
        <FitText {...VALUE_FIT} style={styles.targetFigure}>
          {usd(openPrice, digits)}
        </FitText>
      </View>
    </View>
  );
});

/**
 * Start and end are fixed for a round, so the dates are formatted once for each.
 */
const Times = memo(function Times({ startMs, endMs }: { startMs: number; endMs: number }) {
  return (
    <Text numberOfLines={1} style={styles.note}>
      Round {dateText(startMs, '3:05 PM')} – {dateText(endMs, '3:05 PM')}
    </Text>
  );
});

/**
 * Tabular figures give every digit the same width, which keeps changing numbers from shifting the
 * text beside them.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    width: MARKET_CARD_WIDTH,
    padding: 16,
    gap: 12,
    borderRadius: marketCardTheme.radius,
    backgroundColor: colors.white,
  },
  pressed: { opacity: 0.85 },
  surface: { ...StyleSheet.absoluteFill, borderRadius: marketCardTheme.radius - 1 },
  head: { flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'space-between', gap: 8 },
  coin: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  tile: {
    width: 38,
    height: 38,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  names: { flexShrink: 1 },
  name: { ...textStyles.subheading, color: colors.textHigh },
  note: { ...textStyles.footnote, color: colors.textMid, fontVariant: ['tabular-nums'] },
  state: { alignItems: 'flex-end', gap: 2 },
  status: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: colors.textLow },
  freshDot: { backgroundColor: GREEN },
  statusText: { ...textStyles.badge, color: colors.textMid },
  countdown: { paddingHorizontal: 8, borderRadius: 10, backgroundColor: colors.borderLow },
  urgent: { backgroundColor: '#fdecee' },
  countdownText: {
    ...textStyles.captionStrong,
    color: colors.textHigh,
    fontVariant: ['tabular-nums'],
  },
  prices: { flexDirection: 'row', alignItems: 'flex-start', gap: 12 },
  price: { flex: 1 },
  dimmed: { opacity: 0.55 },
  figure: { ...textStyles.title, color: colors.textHigh },
  difference: { ...textStyles.footnote, fontVariant: ['tabular-nums'] },
  above: { color: GREEN },
  below: { color: RED },
  target: { maxWidth: '40%', alignItems: 'flex-end', paddingTop: 4 },
  heading: { ...textStyles.micro, letterSpacing: 0.4, color: colors.textMid },
  targetFigure: {
    ...textStyles.bodyStrong,
    color: colors.textHigh,
    fontVariant: ['tabular-nums'],
  },
  foot: { flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
});
