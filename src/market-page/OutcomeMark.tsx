import { StyleSheet, View } from 'react-native';
import { readableChartColor } from '../charts/readableColor';
import { MarketImage } from '../markets/MarketImage';
import { Image } from '../ui/Image';
import { colors } from '../ui/theme';

export type OutcomeMarkProps = {
  category?: string;
  /** A picture of the app. */
  thumb?: number;
  thumbUri?: string;
  /** The colour of the outcome's line in the chart. */
  chartColor?: string;
  /** The line stands for no one in particular, and is drawn hollow. */
  chartNoOne?: boolean;
};

/** What ties an outcome to its line in the chart: its picture in that colour, or a dot. */
export function OutcomeMark(props: OutcomeMarkProps) {
  const { category, thumb, thumbUri, chartColor, chartNoOne = false } = props;
  const color = chartColor ? readableChartColor(chartColor) : undefined;
  if (!thumb && !thumbUri) {
    const look = chartNoOne ? { borderWidth: 1.5, borderColor: color } : { backgroundColor: color };
    // Its place stays without a line, so that all names begin at one edge.
    return <View style={[styles.dot, color !== undefined && look]} />;
  }
  return (
    <View style={styles.tile}>
      {thumbUri ? (
        <MarketImage uri={thumbUri} category={category} style={styles.picture} />
      ) : (
        <View style={styles.thumbBox}>
          <Image source={thumb} contentFit="contain" style={styles.thumb} />
        </View>
      )}
      {color ? (
        <View style={[styles.outline, { borderColor: color }, chartNoOne && styles.dashed]} />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  dot: { width: 10, height: 10, borderRadius: 5 },
  tile: {
    width: 48,
    height: 48,
    borderRadius: 12,
    backgroundColor: colors.disabled,
    overflow: 'hidden',
  },
  picture: { width: 48, height: 48 },
  thumbBox: {
    position: 'absolute',
    left: -13.14,
    top: -12.8,
    width: 89.471,
    height: 89.471,
    alignItems: 'center',
    justifyContent: 'center',
  },
  thumb: { width: 65.704, height: 65.704, transform: [{ rotate: '29.34deg' }] },
  outline: { ...StyleSheet.absoluteFill, borderWidth: 2, borderRadius: 12 },
  dashed: { borderStyle: 'dashed' },
});
