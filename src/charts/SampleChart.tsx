/*
 * Lays out a fixed, decorative picture of a chart from images and literal positions, without props
 * or state. Labelled rules fill the background, and a box above them holds the curves, their end
 * dots and three round badges. The positions depend on each other, so a change to the box or the
 * label column has to be carried through to the rest.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { colors, fonts, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';

const RULES = [
  { label: '100%', source: murnAssets.mChartGridTop },
  { label: '50%', source: murnAssets.mChartGrid },
  { label: '0%', source: murnAssets.mChartGrid },
];

/**
 * Each pair of insets leaves a height of 115 in the 158 high box: 158 - 14 - 29, 158 - 22 - 21 and
 * 158 - 36 - 7. The images are stretched to fill, so another sum would distort a curve. `top` is
 * also the React key and must stay unique.
 */
const CURVES = [
  { source: murnAssets.mChartLineA, top: 14, bottom: 29 },
  { source: murnAssets.mChartLineB, top: 22, bottom: 21 },
  { source: murnAssets.mChartLineC, top: 36, bottom: 7 },
];

/**
 * Two dots share an image, so they need a key of their own.
 */
const DOTS = [
  { key: 'leader', source: murnAssets.mChartDot1, top: 18 },
  { key: 'second', source: murnAssets.mChartDot2, top: 116 },
  { key: 'third', source: murnAssets.mChartDot1, top: 138 },
];

/** A picture of a chart, for a market that has none. It shows no data. */
export function SampleChart() {
  return (
    <View {...unspoken} style={styles.sample}>
      <View style={styles.rules}>
        {RULES.map(({ label, source }) => (
          <View key={label} style={styles.row}>
            <Image source={source} contentFit="fill" style={styles.rule} />
            <Text style={styles.label}>{label}</Text>
          </View>
        ))}
      </View>
      <View style={styles.picture}>
        {CURVES.map(({ source, top, bottom }) => (
          <Image
            key={top}
            source={source}
            contentFit="fill"
            style={[styles.curve, { top, bottom }]}
          />
        ))}
        {DOTS.map(({ key, source, top }) => (
          <Image key={key} source={source} style={[styles.dot, { top }]} />
        ))}
        <View style={[styles.face, styles.initials]}>
          <Text style={styles.initialsText}>MK</Text>
        </View>
        <Image source={murnAssets.mFace3} style={[styles.face, styles.photo]} />
        <View style={[styles.face, styles.others]}>
          <Text style={styles.othersText}>+3</Text>
        </View>
      </View>
    </View>
  );
}

/**
 * The curves stop where the rules do: 48 beside the picture plus 12 beside a curve equals the
 * label's 36 plus the gap of 24. This holds until the picture reaches its `maxWidth`. The badges
 * are placed by percentage and move with the width, while the dots keep their distance from the
 * right edge.
 */
const styles = StyleSheet.create({
  sample: { flex: 1, alignSelf: 'stretch', pointerEvents: 'none' },
  rules: { ...StyleSheet.absoluteFill, justifyContent: 'space-between' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 24 },
  rule: { flex: 1, height: 1 },
  label: {
    width: 36,
    textAlign: 'right',
    ...textStyles.caption,
    color: colors.alphaDark60,
  },
  picture: { position: 'absolute', left: 0, right: 48, maxWidth: 310, top: 9, height: 158 },
  curve: { position: 'absolute', left: 0, right: 12 },
  dot: { position: 'absolute', right: 7, width: 12, height: 12 },
  face: {
    position: 'absolute',
    width: 24,
    height: 24,
    borderRadius: 12,
    borderWidth: 2,
    borderColor: colors.white,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  initials: { left: '38%', top: 58, backgroundColor: colors.indigo500 },
  initialsText: { ...textStyles.micro, fontFamily: fonts.semibold, color: colors.white },
  photo: { left: '63%', top: 84 },
  others: { left: '76%', top: 22, backgroundColor: colors.brand },
  othersText: { ...textStyles.micro, fontFamily: fonts.semibold, color: colors.onBrand },
});
