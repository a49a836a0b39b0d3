/*
 * Draws an outcome that has ended, or waits for its result, as a row of picture, name, optional
 * volume and result. The result has three states: true adds the highlight, shadow and winning
 * colours, false shows the plain row, and null shows a muted word without an icon. The caller's
 * label may replace the word, but colours and icon still follow the result. The whole row is one
 * element to a screen reader.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { MarketImage } from '../markets/MarketImage';
import { FIGURE_FIT } from '../markets/textFit';
import { FitText } from '../ui/FitText';
import { Icon } from '../ui/Icon';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { colors, marketCardTheme, textStyles } from '../ui/theme';

type Props = {
  outcome: { name: string; volume?: string; thumb?: number; thumbUri?: string };
  /** Won, lost, or not yet known. */
  result: boolean | null;
  resultLabel?: string;
};

const RESULT_YES = require('../../assets/murn/m-result-yes.svg');
const RESULT_NO = require('../../assets/murn/m-result-no.svg');

/**
 * Where a turned picture lies in its 48-point tile. The box is the square that just holds the
 * picture after turning, so its side is picture × (cos turn + sin turn): 65.704 at 29.34° gives
 * about 65.704 × 1.362 = 89.47. Change picture or turn and the box must be worked out again. The
 * negative left and top push it past the tile's edges, which cut it off.
 */
type Placement = { left: number; top: number; box: number; picture: number; turn: string };

/** These pictures stand enlarged and turned in their tile. */
const PARTY_PICTURES = new Map<number, Placement>([
  [
    require('../../assets/murn/m-thumb-democrats.png'),
    { left: -12.73, top: -6.73, box: 87.427, picture: 68.978, turn: '18.67deg' },
  ],
  [
    murnAssets.mThumbRepublicans,
    { left: -13.14, top: -12.8, box: 89.471, picture: 65.704, turn: '29.34deg' },
  ],
  [
    murnAssets.mThumbSplit,
    { left: -17.67, top: -14.67, box: 101.349, picture: 76.059, turn: '25.43deg' },
  ],
]);

/**
 * Null must be tested first: it is falsy, and would otherwise read as "No".
 */
const wordOf = (result: boolean | null) => (result === null ? 'Pending' : result ? 'Yes' : 'No');

/** One outcome of a market that no longer trades, with how it ended. */
export function ResolvedOutcomeRow({ outcome, result, resultLabel }: Props) {
  const { name, volume, thumb, thumbUri } = outcome;
  // A pending result isn't a win, but it isn't a loss either; the icon and the muted style test
  // for null on their own.
  const won = result === true;
  const word = resultLabel ?? wordOf(result);
  // The spoken label joins the parts, such as "Above 50: Pending, $2K", and leaves out the comma
  // when there is no volume. The highlight comes first among the children so that the others are
  // drawn over it. A remote picture wins over a built-in one, and with neither there is no tile,
  // so the name moves to the left edge.
  return (
    <View
      accessible
      role="group"
      accessibilityLabel={`${name}: ${word}${volume ? `, ${volume}` : ''}`}
      style={[styles.row, won && styles.wonRow]}
    >
      {won ? (
        <LinearGradient
          colors={['rgba(238,255,162,0.4)', 'rgba(202,248,0,0.4)', 'rgba(202,248,0,0.08)']}
          locations={[0, 0.63961, 1]}
          style={styles.highlight}
        />
      ) : null}
      {thumbUri || thumb ? (
        <View style={[styles.tile, won && styles.wonTile]}>
          {thumbUri ? (
            <MarketImage uri={thumbUri} style={styles.picture} />
          ) : (
            <BuiltInThumb source={thumb} />
          )}
        </View>
      ) : null}
      <View style={styles.texts}>
        <Text numberOfLines={2} style={[styles.name, won && { color: colors.onBrand }]}>
          {name}
        </Text>
        {volume ? (
          <Text style={[styles.volume, won && { color: colors.onSuccess }]}>{volume}</Text>
        ) : null}
      </View>
      <FitText
        {...FIGURE_FIT}
        style={[styles.result, won && { color: colors.onBrand }, result === null && styles.pending]}
      >
        {word}
      </FitText>
      {result === null ? null : <Icon source={won ? RESULT_YES : RESULT_NO} size={16} />}
    </View>
  );
}

function BuiltInThumb({ source }: { source?: number }) {
  // Bundled images are numbers here, and the map is keyed by those same numbers. A picture that
  // isn't in it fills the tile, upright and cropped to fit.
  const placed = source === undefined ? undefined : PARTY_PICTURES.get(source);
  if (!placed) return <Image source={source} contentFit="cover" style={styles.picture} />;
  const { left, top, box, picture, turn } = placed;
  return (
    <View style={[styles.party, { left, top, width: box, height: box }]}>
      <Image
        source={source}
        contentFit="cover"
        style={{ width: picture, height: picture, transform: [{ rotate: turn }] }}
      />
    </View>
  );
}

/**
 * The tile must keep its overflow hidden, since the turned pictures are larger than it. In the
 * result's style list pending stands last, so its smaller type and colour win over those of
 * result.
 */
const styles = StyleSheet.create({
  row: {
    alignSelf: 'stretch',
    minHeight: 64,
    padding: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    borderRadius: 16,
  },
  wonRow: {
    boxShadow:
      '0px 8px 24px 0px rgba(31,41,55,0.13), 1px 0px 0px 0px rgba(31,41,55,0.04), -1px 0px 0px 0px rgba(31,41,55,0.04)',
  },
  highlight: { ...StyleSheet.absoluteFill, borderRadius: 16, pointerEvents: 'none' },
  tile: {
    width: 48,
    height: 48,
    borderRadius: 12,
    overflow: 'hidden',
    backgroundColor: colors.disabled,
  },
  wonTile: { backgroundColor: colors.alphaWhite50 },
  picture: { width: 48, height: 48 },
  party: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1 },
  name: {
    ...textStyles.subheading,
    color: marketCardTheme.textHigh,
  },
  volume: {
    ...textStyles.caption,
    color: marketCardTheme.textMid,
  },
  result: {
    flexShrink: 1,
    maxWidth: '40%',
    ...textStyles.title,
    color: marketCardTheme.textHigh,
  },
  pending: {
    ...textStyles.bodySmallStrong,
    color: marketCardTheme.textMid,
  },
});
