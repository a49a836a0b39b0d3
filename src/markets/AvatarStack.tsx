/*
 * Draws a row of overlapping circles: a disc of initials first, then a disc for each picture, then
 * a disc with a closing text such as a count. The circles share one size and border colour, and an
 * empty string for the initials or the closing text drops that disc. A caller that passes nothing
 * gets sample content from the defaults.
 */
import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import type { Picture } from '../ui/Icon';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { colors, fonts } from '../ui/theme';

type Props = {
  faces?: readonly Picture[];
  initials?: string;
  /**
   * Shown as it stands: it is not worked out from the number of faces, so the caller must keep the
   * two in step.
   */
  more?: string;
  size?: number;
  borderColor?: string;
};

const SAMPLE_FACES = [murnAssets.mFace3];

export function AvatarStack({
  faces = SAMPLE_FACES,
  initials = 'AK',
  more = '+3',
  size = 24,
  borderColor = '#f8f8f8',
}: Props) {
  const circle: ViewStyle = { width: size, height: size, borderRadius: size / 2, borderColor };
  return (
    <View style={styles.row}>
      {initials ? (
        <View style={[styles.circle, circle, styles.initials]}>
          <Text allowFontScaling={false} style={[styles.text, styles.initialsText]}>
            {initials}
          </Text>
        </View>
      ) : null}
      {faces.map((face, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: one picture may stand for several people
          key={index}
          style={[styles.circle, circle]}
        >
          <Image source={face} contentFit="cover" style={StyleSheet.absoluteFill} />
        </View>
      ))}
      {more ? (
        <View style={[styles.circle, circle, styles.more]}>
          <Text allowFontScaling={false} style={[styles.text, styles.moreText]}>
            {more}
          </Text>
        </View>
      ) : null}
    </View>
  );
}

/**
 * The overlap is a fixed 8 points whatever the size, and the row's right padding gives back what
 * the last circle's negative margin takes. Three circles of 24 measure 3 × 16 + 8 = 56.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', paddingRight: 8 },
  circle: {
    marginRight: -8,
    borderWidth: 2,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  initials: { backgroundColor: colors.indigo500 },
  more: { backgroundColor: colors.brand },
  text: { fontFamily: fonts.medium, fontSize: 14, lineHeight: 18 },
  initialsText: { color: '#ffffff' },
  moreText: { color: colors.onBrand },
});
