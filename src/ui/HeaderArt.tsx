/*
 * Draws the art behind page headers on an artboard of fixed size that is scaled as a whole to the
 * given width. Placements are written in artboard units and turned into styles once, when the
 * module loads. Each exported decoration picks a list of them and hands it to `Decorations`, which
 * draws the pictures in list order, later ones on top.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Image } from './Image';
import { murnAssets } from './murnAssets';
import { colors } from './theme';
import { unspoken } from './unspoken';

/** Height of the header artboard in its own units; it is 393 of them wide. */
export const HOME_HEADER_HEIGHT = 204;
export const HEADER_ARTBOARD_WIDTH = 393;

type WidthProps = { width: number };

/**
 * At a width of 786 the scale is 2 and the viewport is 408 high; the children keep their places in
 * artboard units and needn't know the width.
 */
export function HeaderArtboard({ width, children }: WidthProps & { children: ReactNode }) {
  const scale = width / HEADER_ARTBOARD_WIDTH;
  return (
    <View {...unspoken} style={[styles.viewport, { width, height: HOME_HEADER_HEIGHT * scale }]}>
      <View style={[styles.artboard, { transform: [{ scale }] }]}>{children}</View>
    </View>
  );
}

/**
 * The gradient runs from the sky colour to a clear blue, so whatever lies behind shows at the
 * lower end. The clouds are stretched to the artboard.
 */
export function HomeHeaderBackground({ width }: WidthProps) {
  return (
    <HeaderArtboard width={width}>
      <LinearGradient colors={[colors.skyTop, 'rgba(122,177,232,0)']} style={styles.layer} />
      <Image source={murnAssets.homeHeaderClouds} contentFit="fill" style={styles.clouds} />
    </HeaderArtboard>
  );
}

/**
 * Lengths are in artboard units, measured before the turn, which goes around the picture's own
 * centre.
 */
type Placement = {
  /**
   * Bound to the keys of `murnAssets`, so a misspelt picture fails the type check.
   */
  picture: keyof typeof murnAssets;
  /**
   * Left out, the picture is shown whole, as `contain`.
   */
  fit?: 'cover' | 'contain';
  position?: 'bottom';
  left: number;
  top: number;
  width: number;
  height: number;
  /**
   * In degrees; a positive turn is clockwise.
   */
  turn: number;
  opacity?: number;
};

function place({ left, top, width, height, turn, opacity }: Placement) {
  return StyleSheet.create({
    art: {
      position: 'absolute',
      left,
      top,
      width,
      height,
      opacity,
      transform: [{ rotate: `${turn}deg` }],
    },
  }).art;
}

/**
 * Keeps the placement beside its style, because `Decorations` still needs the picture, the fit and
 * `left`.
 */
const withStyles = (placements: Placement[]) =>
  placements.map((placement) => ({ ...placement, style: place(placement) }));

const TURN = 22.2495245;

/**
 * A piece may reach past the artboard: the second starts at about 372 and is almost 60 wide, so it
 * ends near 432 and is cut at 393.
 */
const homeArt = withStyles([
  {
    picture: 'homeHeaderSports',
    fit: 'cover',
    left: 5.8137,
    top: 97.9555,
    width: 33.50922,
    height: 37.297218,
    turn: TURN,
  },
  {
    picture: 'homeHeaderVote',
    fit: 'cover',
    position: 'bottom',
    left: 372.47815,
    top: 38.97786,
    width: 59.569538,
    height: 61.777729,
    turn: TURN,
  },
  {
    picture: 'homeHeaderBitcoin',
    left: 96.8796,
    top: 80.30672,
    width: 22.360275,
    height: 24.887957,
    turn: TURN,
    opacity: 0.6,
  },
]);

const trendingArt = withStyles([
  { picture: 'objHollywood', left: 7, top: 125, width: 34, height: 34, turn: -18 },
  { picture: 'objVote', left: 371, top: 88, width: 60, height: 63, turn: 22 },
  { picture: 'objHollywood', left: 283, top: 59, width: 24, height: 24, turn: 18, opacity: 0.6 },
]);

const upOrDownArt = withStyles([
  { picture: 'mThumbBtc', left: 292, top: 52, width: 50, height: 50, turn: 14 },
  { picture: 'mThumbEth', left: 232, top: 58, width: 26, height: 26, turn: -10, opacity: 0.6 },
  { picture: 'mThumbSol', left: 318, top: 146, width: 40, height: 40, turn: -12 },
]);

/** One picture in three places. */
function thrice(picture: Placement['picture'], aspect: number) {
  // Heights are fixed and widths follow from the aspect, width over height: at 0.957 the largest
  // piece is 66 high and about 63 wide.
  return withStyles([
    { picture, left: 8, top: 122, width: 36 * aspect, height: 36, turn: -14 },
    { picture, left: 338, top: 82, width: 66 * aspect, height: 66, turn: 14 },
    { picture, left: 279, top: 56, width: 28 * aspect, height: 28, turn: 16, opacity: 0.6 },
  ]);
}

const listArt = new Map([
  ['volume', thrice('searchBrowseVolume', 0.957)],
  ['new', thrice('searchBrowseNewest', 0.759)],
  ['closing', thrice('searchBrowseClosing', 0.683)],
]);

/**
 * The key joins picture and `left`, since one list may show a picture twice. Two pieces with the
 * same picture therefore need different `left` values.
 */
function Decorations({ width, art }: WidthProps & { art: ReturnType<typeof withStyles> }) {
  return (
    <HeaderArtboard width={width}>
      {art.map(({ picture, fit = 'contain', position, left, style }) => (
        <Image
          key={`${picture}-${left}`}
          source={murnAssets[picture]}
          contentFit={fit}
          contentPosition={position}
          style={style}
        />
      ))}
    </HeaderArtboard>
  );
}

export function HomeHeaderDecorations({ width }: WidthProps) {
  return <Decorations width={width} art={homeArt} />;
}

export function TrendingHeaderDecorations({ width }: WidthProps) {
  return <Decorations width={width} art={trendingArt} />;
}

export function UpOrDownHeaderDecorations({ width }: WidthProps) {
  return <Decorations width={width} art={upOrDownArt} />;
}

/**
 * A section that is missing or not in the map gets the trending art.
 */
export function MarketListHeaderDecorations({ width, section }: WidthProps & { section?: string }) {
  return <Decorations width={width} art={listArt.get(section ?? '') ?? trendingArt} />;
}

/**
 * The artboard scales from its top left corner. From its centre, the default, a scale of 2 would
 * push it 196.5 units left and 102 up, out of the viewport.
 */
const styles = StyleSheet.create({
  viewport: { position: 'absolute', top: 0, left: 0, overflow: 'hidden', pointerEvents: 'none' },
  artboard: {
    width: HEADER_ARTBOARD_WIDTH,
    height: HOME_HEADER_HEIGHT,
    overflow: 'hidden',
    transformOrigin: 'top left',
  },
  layer: StyleSheet.absoluteFill,
  clouds: { ...StyleSheet.absoluteFill, opacity: 0.7 },
});
