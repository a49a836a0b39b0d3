/*
 * Turns a crypto up-or-down round into props for the hero: price chart, countdown, chances and a
 * switch between round lengths. The slug alone tells coin, length and start, and a slug of another
 * form yields null. While the round is unresolved, a tick each second redraws the countdown and
 * the price bucket is read every two seconds. Choosing another length works out the start of the
 * round now running, looks its market up by slug and puts its id into the route.
 */
import { router, useNavigation } from 'expo-router';
import { useEffect, useMemo, useReducer, useState } from 'react';
import { isRecord } from '../lib/record';
import { fiveMinuteTheme } from '../markets/coins';
import type { MarketHeroProps } from '../markets/MarketHero';
import { ROUND_LENGTH_LABEL, ROUND_LENGTHS, type RoundLength } from '../markets/roundLengths';
import { showDialog } from '../platform/dialogs';
import { getCryptoBucket, getMarketBySlug } from '../server/endpoints/markets';
import type { MarketDetail } from '../server/records/markets';
import { serverNow } from '../server/serverClock';
import { percentText } from './marketView';
import { useReading } from './useReading';

const MINUTE = 60_000;
const LENGTH_MS: Record<RoundLength, number> = {
  '5m': 5 * MINUTE,
  '15m': 15 * MINUTE,
  '4h': 240 * MINUTE,
};
const BUCKET_EVERY_MS = 2000;

type Round = { coin: string; length: RoundLength; startMs: number; endMs: number };
type Point = { atMs: number; usd: number };
type Bucket = { openPrice: number | null; points: Point[] };

/**
 * The slug "btc-updown-5m-1767225600" starts at 1767225600000 ms and ends 300000 ms later. A slug
 * that does not match leaves every part undefined and gives null, as does a coin without a theme.
 */
function roundOf(slug: string): Round | null {
  const [, coin, length, start] = /^([a-z]+)-updown-(5m|15m|4h)-(\d{9,12})$/.exec(slug) ?? [];
  const known = ROUND_LENGTHS.find((each) => each === length);
  if (!coin || !known || !fiveMinuteTheme(coin.toUpperCase())) return null;
  const startMs = Number(start) * 1000;
  return { coin: coin.toUpperCase(), length: known, startMs, endMs: startMs + LENGTH_MS[known] };
}

const isPoint = (value: unknown): value is Point =>
  isRecord(value) && Number.isFinite(value.atMs) && Number.isFinite(value.usd);

/**
 * Unreadable points are dropped one by one, but a reply without a list of points counts as no
 * bucket.
 */
function readBucket(reply: unknown): Bucket | null {
  if (!isRecord(reply) || !Array.isArray(reply.points)) return null;
  const points = reply.points.filter(isPoint);
  const { openPrice } = reply;
  return { points, openPrice: typeof openPrice === 'number' ? openPrice : null };
}

/** Four-hour rounds begin with every fourth hour of New York's day. */
function liveStart(length: RoundLength): number {
  const now = serverNow();
  // The shorter lengths divide the hour evenly, so rounding down is enough: at 12:07 a 5m round
  // began at 12:05.
  if (length !== '4h') return Math.floor(now / LENGTH_MS[length]) * LENGTH_MS[length];
  const hour = new Date(now).toLocaleString('en-US', {
    timeZone: 'America/New_York',
    hour: '2-digit',
    hourCycle: 'h23',
  });
  // At 14:20 in New York the hour leaves 14 % 4 = 2, so the start goes back from 14:00 to 12:00.
  return Math.floor(now / (60 * MINUTE)) * 60 * MINUTE - (Number(hour) % 4) * 60 * MINUTE;
}

function clockText(startMs: number, endMs: number): string {
  const text = (atMs: number) =>
    new Date(atMs)
      .toLocaleTimeString('en-US', { hour: 'numeric', minute: '2-digit' })
      .replace(/\s/g, '');
  const [start, end] = [text(startMs), text(endMs)];
  // A shared half of the day is written once, as in "10:05–10:10AM", while "11:55AM–12:00PM" keeps
  // both. This relies on the spaces having been removed above, so that the last two characters are
  // AM or PM.
  return `${start.slice(-2) === end.slice(-2) ? start.slice(0, -2) : start}–${end}`;
}

function countdownText(endMs: number): string {
  // Rounding up shows 00:01 until the very end, so "Ended" does not come early. An hour or more
  // gains a part: 3725 seconds read "1:02:05".
  const seconds = Math.max(0, Math.ceil((endMs - serverNow()) / 1000));
  if (seconds === 0) return 'Ended';
  const two = (value: number) => String(value).padStart(2, '0');
  const minutes = Math.floor(seconds / 60);
  const rest = `${two(minutes % 60)}:${two(seconds % 60)}`;
  return minutes < 60 ? rest : `${Math.floor(minutes / 60)}:${rest}`;
}

const MODES = ['Price', 'Odds'] as const;

/** What the hero shows of an up-or-down round; nothing for any other market. */
export function useRound(market: MarketDetail): Partial<MarketHeroProps> | null {
  const round = useMemo(() => roundOf(market.slug), [market.slug]);
  const navigation = useNavigation();
  const [mode, setMode] = useState('Price');
  const [pending, setPending] = useState<RoundLength | null>(null);
  const [, tick] = useReducer((count: number) => count + 1, 0);
  // Neither clock nor prices of a resolved round move any more.
  const isOver = market.status === 'resolved';
  const isRunning = round !== null && !isOver;
  useEffect(() => {
    if (!isRunning) return;
    const timer = setInterval(tick, 1000);
    return () => clearInterval(timer);
  }, [isRunning]);

  // Without a repeat time, a resolved round is read once and then again only after a failure worth
  // retrying.
  const { value: bucket } = useReading(
    round ? market.conditionId : null,
    async (signal) => {
      if (!round) return null;
      const { coin, startMs, length } = round;
      return readBucket(
        await getCryptoBucket(coin, startMs, length, market.conditionId, { signal }),
      );
    },
    { everyMs: isOver ? undefined : BUCKET_EVERY_MS },
  );
  // The chart's points call their value pct, but here it holds dollars; chartValueMode 'price'
  // goes with it.
  const points = useMemo(
    () => bucket?.points.map(({ atMs, usd }) => ({ atMs, pct: usd })) ?? [],
    [bucket],
  );

  const theme = fiveMinuteTheme(round?.coin);
  // This return must stay below the hooks, which have to run in the same order at each render.
  if (!round || !theme) return null;
  const { coin, length, startMs, endMs } = round;
  const usd = (value: number | null | undefined, digits = theme.digits) =>
    typeof value === 'number'
      ? `$${value.toLocaleString('en-US', { minimumFractionDigits: digits, maximumFractionDigits: digits })}`
      : '—';
  const chanceOf = (names: RegExp) =>
    percentText(market, market.outcomes.find(({ name }) => names.test(name))?.probability ?? null);

  async function switchTo(next: RoundLength) {
    // One switch runs at a time. The pending length is shown as selected at once, and falls back
    // to the current one if the lookup fails.
    if (pending || next === length) return;
    setPending(next);
    try {
      const slug = `${coin.toLowerCase()}-updown-${next}-${liveStart(next) / 1000}`;
      const { conditionId } = await getMarketBySlug(slug);
      // The parameters are those of whatever screen is open by now.
      if (navigation.isFocused()) router.setParams({ id: conditionId });
    } catch {
      if (!navigation.isFocused()) return;
      showDialog({
        title: 'Round unavailable',
        message: 'That round isn’t available right now. Try again in a moment.',
      });
    } finally {
      setPending(null);
    }
  }

  const open = bucket?.openPrice;
  // These props are spread in Price mode alone; in Odds mode they are left out, so they replace
  // nothing of the hero's own chart. The label drops the leading dollar sign.
  const priceChart: Partial<MarketHeroProps> = {
    series: [{ id: coin, color: theme.line, points }],
    chartValueMode: 'price',
    chartRefLine:
      typeof open === 'number'
        ? { value: open, label: usd(open, theme.targetDigits).slice(1) }
        : undefined,
    chartLoading: !bucket,
    chartEmptyLabel: 'Waiting for reference prices',
  };
  return {
    ...(mode === 'Price' ? priceChart : null),
    cryptoBinary: true,
    title: `${theme.name} Up or Down\n${clockText(startMs, endMs)}`,
    price: {
      value: usd(points.at(-1)?.pct),
      label: serverNow() < endMs ? 'Current price' : 'Final price',
    },
    priceToBeat: usd(open),
    countdown: countdownText(endMs),
    accentColor: coin === 'BTC' ? undefined : theme.line,
    winChance: { yes: chanceOf(/^(?:yes|up)$/i), no: chanceOf(/^(?:no|down)$/i) },
    windowLabel: ROUND_LENGTH_LABEL[length].card,
    roundLengths: {
      options: ROUND_LENGTHS.map((each) => ({
        length: each,
        label: ROUND_LENGTH_LABEL[each].pill,
        selected: each === (pending ?? length),
        pending: each === pending,
      })),
      onSelect: switchTo,
    },
    modes: MODES,
    mode,
    onMode: setMode,
    hideRanges: true,
    domain: { startMs, endMs },
    chartAnimateUpdates: true,
    chartFollowTime: true,
  };
}
