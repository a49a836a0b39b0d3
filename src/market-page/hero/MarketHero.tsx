/*
 * Stacks the top of a market's page: sky, top bar, title block, chart controls, chart and holders.
 * One flag, `cryptoBinary`, switches between two layouts: a plain market lists its price and
 * statements beside the artwork, while a round shows a summary below the title instead. Props are
 * passed straight down to the parts, and what is not named in the parameter list is gathered in
 * `chart` for the chart. The component has no state of its own; changes of mode and range go out
 * through callbacks and return as props.
 */
import { memo, type ReactNode } from 'react';
import { type LayoutChangeEvent, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { marketHeroBalloon } from '../../markets/artwork';
import {
  HeldSky,
  HeroSkyFade,
  HeroSkyWash,
  heldHeroStyle,
  type SkyHold,
} from '../../markets/HeroSky';
import type { HeroPrice, HeroStatement, TradersSummary } from '../../markets/types';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { HeroChart, type HeroChartProps } from '../chart/HeroChart';
import { HeroHolders } from '../holders/HeroHolders';
import { RoundLengthSwitch, type RoundLengths } from '../round/RoundLengthSwitch';
import { RoundSummary } from '../round/RoundSummary';
import { HeroChartControls, type HeroChartControlsProps } from './HeroChartControls';
import { HeroPriceLine } from './HeroPriceLine';
import { HeroStatementRow } from './HeroStatementRow';
import { HeroTopBar } from './HeroTopBar';
import { HeroVolumeLine } from './HeroVolumeLine';

/**
 * Apart from the flag itself, these props have an effect only while `cryptoBinary` is true.
 */
type RoundProps = {
  /** The look of an up-or-down round of a coin. */
  cryptoBinary?: boolean;
  priceToBeat?: string;
  accentColor?: string;
  /**
   * A node, so a countdown can tick by itself without rendering the hero again.
   */
  countdown?: ReactNode;
  /**
   * The switch between round lengths is drawn under the title, and left out when this is
   * undefined.
   */
  roundLengths?: RoundLengths;
  winChance?: { yes: string; no: string };
};

/** A percent may be a part that follows its price by itself. */
type ShownStatement = Omit<HeroStatement, 'percent'> & { percent?: ReactNode };

/**
 * Chart and control props are merged into one flat set, so a caller sets `range` or `mode` once
 * and both the controls and the chart receive it.
 */
export type MarketHeroProps<Mode extends string = string> = RoundProps &
  HeroChartProps &
  HeroChartControlsProps<Mode> & {
    category?: string;
    title?: string;
    volume?: string;
    venues?: readonly string[];
    statusLabel?: string;
    onGoLive?: () => void;
    /**
     * Drawn in the given order, and ignored in a round.
     */
    statements: readonly ShownStatement[];
    /** Left out: artwork that fits category and title. Null: none. */
    thumb?: number | null;
    /**
     * In a round this is required for the summary to appear, since `priceLine` is not drawn there.
     * Elsewhere it is used to build the default `priceLine`.
     */
    price?: HeroPrice;
    /** A coin's price that follows the market by itself, in place of `price`. */
    priceLine?: ReactNode;
    /** A chart that reads its lines by itself, in place of one of the lines given here. */
    ownChart?: ReactNode;
    traders?: TradersSummary;
    /**
     * The three callbacks go to the memoised top bar, so a function created anew on each render
     * makes the bar draw again with every price.
     */
    onBack?: () => void;
    onCopy?: () => void;
    onShare?: () => void;
    /** Keeps the sky in place while the page is pulled. */
    skyHold?: SkyHold;
    /**
     * Reports the size of the whole card, from the sky down to the holders.
     */
    onLayout?: (event: LayoutChangeEvent) => void;
  };

/**
 * The top of a market's page. It shows what it is given and decides nothing about the market. Its
 * parts draw anew only for what is new to them, as prices come several times a second.
 */
export function MarketHero<Mode extends string>({
  category,
  title,
  volume,
  venues,
  statusLabel,
  onGoLive,
  statements,
  thumb = marketHeroBalloon(category, title),
  price,
  priceLine = price && <HeroPriceLine price={price} />,
  ownChart,
  traders,
  onBack,
  onCopy,
  onShare,
  skyHold,
  onLayout,
  cryptoBinary: isRound = false,
  priceToBeat,
  accentColor,
  countdown,
  roundLengths,
  winChance,
  modes,
  mode,
  onMode,
  range,
  onRange,
  hideRanges,
  windowLabel,
  ...chart
}: MarketHeroProps<Mode>) {
  // Siblings paint in order: the wash lies lowest, the stickers over it, and the fade over both,
  // so moving one changes the look. A statement without an id is keyed by place and label, as in
  // "1:No" for the second, which keeps equal labels apart. The chart's `range`, `mode` and
  // `isRound` follow the spread and so win over it. `mode` is passed on as given: the fallback to
  // the first mode is made inside the controls and does not reach the chart.
  return (
    <View
      onLayout={onLayout}
      style={[styles.card, isRound && styles.roundCard, skyHold && heldHeroStyle]}
    >
      <HeldSky hold={skyHold}>
        <HeroSkyWash cryptoBinary={isRound} />
      </HeldSky>
      <Stickers isRound={isRound} />
      <HeldSky hold={skyHold}>
        <HeroSkyFade />
      </HeldSky>
      <HeroTopBar category={category} onBack={onBack} onCopy={onCopy} onShare={onShare} />

      <View style={[styles.titleRow, isRound && styles.roundTitleRow]}>
        {thumb === null ? null : <Artwork source={thumb} isRound={isRound} />}
        <View style={[styles.column, isRound && styles.roundColumn]}>
          <HeroVolumeLine
            venues={venues}
            volume={volume}
            statusLabel={statusLabel}
            onGoLive={onGoLive}
          />
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          {isRound && roundLengths ? <RoundLengthSwitch {...roundLengths} /> : null}
          {isRound ? null : priceLine}
          {isRound
            ? null
            : statements.map(({ id, ...statement }, index) => (
                <HeroStatementRow key={id ?? `${index}:${statement.label}`} {...statement} />
              ))}
        </View>
      </View>

      {isRound && price ? (
        <RoundSummary
          price={price}
          mode={mode}
          priceToBeat={priceToBeat}
          accentColor={accentColor}
          countdown={countdown}
          winChance={winChance}
          scope={chart.chartScope ?? title ?? ''}
        />
      ) : null}
      <HeroChartControls
        modes={modes}
        mode={mode}
        onMode={onMode}
        range={range}
        onRange={onRange}
        hideRanges={hideRanges}
        windowLabel={windowLabel}
        isRound={isRound}
      />
      {ownChart ?? <HeroChart {...chart} range={range} mode={mode} isRound={isRound} />}
      {traders ? <HeroHolders traders={traders} /> : null}
    </View>
  );
}

/**
 * Both props are primitives, so the memo skips this picture when just the price changes. The round
 * style replaces the whole `transform` of the base style, so the picture is turned by 22.25
 * degrees and not by the sum of both angles.
 */
const Artwork = memo(function Artwork({ source, isRound }: { source: number; isRound: boolean }) {
  return (
    <View style={[styles.artwork, isRound ? styles.roundArtwork : styles.plainArtwork]}>
      <Image
        source={source}
        contentFit={isRound ? 'contain' : 'cover'}
        style={[styles.picture, isRound ? styles.roundPicture : undefined]}
      />
    </View>
  );
});

/**
 * The offsets are added to the top inset, so the stickers keep their distance from the top bar on
 * every device. With an inset of 47, the large one sits at 166, or at 240 in a round, where it is
 * placed lower.
 */
const Stickers = memo(function Stickers({ isRound }: { isRound: boolean }) {
  const { top } = useSafeAreaInsets();
  return (
    <>
      <Image
        source={murnAssets.mHeroSticker1}
        contentFit="contain"
        style={[styles.largeSticker, { top: top + (isRound ? 193 : 119) }]}
      />
      <Image
        source={murnAssets.mHeroSticker2}
        contentFit="contain"
        style={[styles.smallSticker, { top: top + 64 }]}
      />
    </>
  );
});

/**
 * `as const` keeps "absolute" and "none" as literal types; widened to string, they would not fit
 * the style types once spread below.
 */
const sticker = { position: 'absolute', opacity: 0.4, pointerEvents: 'none' } as const;

/**
 * The artwork is positioned absolutely and adds no height, so each row's minimum must cover it: 8
 * + 128 = 136 for a plain market, 0 + 128 = 128 for a round. A plain artwork starts at 281, just
 * past the column of 280. On a screen 390 wide it ends at 409, and the card's hidden overflow cuts
 * off the last 19.
 */
const styles = StyleSheet.create({
  card: { ...CARD_SURFACE, alignSelf: 'stretch', overflow: 'hidden', borderRadius: 32 },
  // The clouds of a round blend with its own sky only.
  roundCard: { isolation: 'isolate', boxShadow: 'none', shadowOpacity: 0, elevation: 0 },
  largeSticker: {
    ...sticker,
    left: -34,
    width: 99,
    height: 99,
    transform: [{ rotate: '-17.58deg' }],
  },
  smallSticker: {
    ...sticker,
    right: 60,
    width: 40,
    height: 40,
    transform: [{ rotate: '-19.15deg' }],
  },
  // At least as high as the artwork, which must not reach under the chart's controls.
  titleRow: { marginTop: 8, marginBottom: 8, minHeight: 136 },
  roundTitleRow: { marginTop: 0, marginBottom: 0, minHeight: 128 },
  artwork: { position: 'absolute', width: 128, height: 128 },
  plainArtwork: { left: 281, top: 8 },
  roundArtwork: { right: -32, top: 0 },
  picture: {
    width: 128,
    height: 128,
    borderRadius: 12,
    transform: [{ rotate: '13.59deg' }],
  },
  roundPicture: { transform: [{ rotate: '22.25deg' }] },
  column: { width: 280, paddingHorizontal: 16, gap: 8 },
  roundColumn: { width: 296, gap: 12 },
  title: {
    marginTop: 6,
    ...textStyles.title,
    letterSpacing: -0.6,
    color: colors.textHigh,
  },
});
