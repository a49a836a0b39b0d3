/*
 * Shows how a portfolio is spread: a card for each row of the breakdown, then one for the share
 * that is in open positions. `AnalyticsSection` chooses between loading cards, a notice and the
 * rows, and works out the exposure from the totals in `data`. The two cards below it keep no state
 * and draw what they are given; the period choice goes straight on to the heading.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { displayPrice, spendablePrice } from '../money/format';
import { Image } from '../ui/Image';
import { Notice } from '../ui/Notice';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { type BreakdownRow, exposureOf, exposureSegments } from './allocation';
import type { InsightsData } from './insightsData';
import { LoadingCards } from './LoadingCards';
import { type PeriodChoice, SectionHead } from './SectionHead';

/**
 * `data` may be there while `loading` is true. The breakdown comes ready made from the parent,
 * apart from `data`, and is drawn in the order given.
 */
type Props = PeriodChoice & {
  data: InsightsData | null;
  loading: boolean;
  breakdown: readonly BreakdownRow[];
};

/**
 * The general title stands until data arrives, so the heading is there from the first render and
 * may change its words afterwards.
 */
function titleOf(data: InsightsData | null): string {
  if (!data) return 'Allocation';
  return data.agg ? 'Venue allocation' : 'Market breakdown';
}

export function AnalyticsSection({ data, loading, breakdown, ...choice }: Props) {
  // Both amounts become null when data or totals are missing, which keeps an unknown amount apart
  // from a real zero.
  const openValue = data?.totals?.openPositionsValueUsd ?? null;
  const cash = data?.cashTotalUsd ?? null;
  // Null means that there is no share to show, and leaves out the whole card; a share of 0 still
  // shows it.
  const exposure = exposureOf(openValue, cash);
  // Loading cards need both no data and a load under way, so a reload keeps the old rows on
  // screen. The notice needs data with an empty breakdown: a load that ended without data doesn't
  // claim that there are no positions. Rows are keyed by name, so two of the same name would
  // clash.
  return (
    <>
      <SectionHead title={titleOf(data)} {...choice} />
      {!data && loading ? (
        <LoadingCards kind="allocation" caption="Loading your allocation…" />
      ) : null}
      {data && breakdown.length === 0 ? (
        <Notice title="No positions yet" text="Trade a few markets and your breakdown appears." />
      ) : null}
      {breakdown.map((row) => (
        <AllocationCard key={row.name} row={row} />
      ))}
      {exposure === null ? null : (
        <ExposureCard
          percent={exposure}
          openValue={openValue}
          cash={cash}
          isStale={data?.cashStale === true}
        />
      )}
    </>
  );
}

/**
 * `fill` is a share from 0 to 1, and the bar splits its width by flex: 0.62 gives parts of 0.62
 * and 0.38. At 0 or 1 the empty part is left out, so a single part takes the whole bar.
 */
function AllocationCard({ row }: { row: BreakdownRow }) {
  const { name, detail, rate, fill, glow, bar, art, contain, venueLogo } = row;
  // The decoration comes first so that the text is painted over it. A venue's logo stands upright
  // and faint over a full glow; other art is tilted and opaque, over a glow at 0.45.
  return (
    <View style={styles.card}>
      <View {...unspoken} style={styles.decoration}>
        <LinearGradient
          colors={[glow, 'rgba(255,255,255,0)']}
          start={{ x: 1, y: 0 }}
          end={{ x: 0.5, y: 1 }}
          style={[styles.glow, !venueLogo && styles.softGlow]}
        />
        <Image
          source={art}
          contentFit={contain ? 'contain' : 'cover'}
          style={venueLogo ? styles.logo : styles.art}
        />
      </View>
      <View style={styles.line}>
        <View style={styles.fill}>
          <Text style={styles.name}>{name}</Text>
          <Text style={styles.text}>{detail}</Text>
        </View>
        <View style={styles.rate}>
          <Text style={styles.name}>{rate}</Text>
          <Text style={styles.text}>in profit</Text>
        </View>
      </View>
      <View style={styles.bar}>
        {fill > 0 ? <View style={{ flex: fill, backgroundColor: bar }} /> : null}
        {fill < 1 ? <View style={{ flex: 1 - fill }} /> : null}
      </View>
    </View>
  );
}

/**
 * `percent` is never null here, as the parent leaves the card out then. The amounts can be, by
 * their types, and each is handled where it is printed.
 */
type ExposureProps = {
  percent: number;
  openValue: number | null;
  cash: number | null;
  isStale: boolean;
};

/**
 * An unknown value of positions is printed as zero, whereas unknown cash goes to `spendablePrice`
 * as null, which has to find words for it. `percent` is printed as it comes, so any rounding must
 * be done before.
 */
function ExposureCard({ percent, openValue, cash, isStale }: ExposureProps) {
  // The same `percent` feeds the figure and the segments, so the two can't disagree. The tip is 24
  // high against 16 for the others, and the row is 24 high and centres them, so it stands out by 4
  // on either side.
  return (
    <View style={styles.card}>
      <View style={styles.line}>
        <View style={styles.fill}>
          <Text style={styles.name}>Portfolio exposure</Text>
          {isStale ? <Text style={styles.text}>Last reported cash</Text> : null}
        </View>
        <Text style={styles.name}>{percent}%</Text>
      </View>
      <View {...unspoken} style={styles.segments}>
        {exposureSegments(percent).map(({ color, isTip }, place) => (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: a segment is its place.
            key={place}
            style={[styles.segment, isTip && styles.tip, { backgroundColor: color }]}
          />
        ))}
      </View>
      <View style={styles.line}>
        <View>
          <Text style={styles.amount}>{displayPrice(openValue ?? 0)}</Text>
          <Text style={styles.text}>In positions</Text>
        </View>
        <View style={styles.rate}>
          <Text style={styles.amount}>{spendablePrice(cash)}</Text>
          <Text style={styles.text}>Cash balance</Text>
        </View>
      </View>
    </View>
  );
}

/**
 * `art` begins 14 above the card's edge, and the `overflow` of `decoration` cuts it off along the
 * rounded corners. The offset of 78 from the right keeps logo and art away from the edge where the
 * rate stands. The background of `bar` is the track that shows through the unfilled part.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    padding: 16,
    gap: 14,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  decoration: { ...StyleSheet.absoluteFill, borderRadius: 24, overflow: 'hidden' },
  glow: StyleSheet.absoluteFill,
  softGlow: { opacity: 0.45 },
  logo: { position: 'absolute', top: 10, right: 78, width: 64, height: 64, opacity: 0.25 },
  art: {
    position: 'absolute',
    top: -14,
    right: 78,
    width: 64,
    height: 64,
    transform: [{ rotate: '22.25deg' }],
  },
  line: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center', gap: 12 },
  fill: { flex: 1 },
  rate: { alignItems: 'flex-end' },
  name: { ...textStyles.heading, color: colors.textHigh },
  text: { ...textStyles.caption, color: colors.textMid },
  amount: { ...textStyles.bodyStrong, fontVariant: ['tabular-nums'], color: colors.textHigh },
  bar: {
    height: 8,
    borderRadius: 4,
    flexDirection: 'row',
    overflow: 'hidden',
    backgroundColor: colors.slate200,
  },
  segments: { height: 24, flexDirection: 'row', alignItems: 'center', gap: 3 },
  segment: { flex: 1, height: 16, borderRadius: 2 },
  tip: { height: 24 },
});
