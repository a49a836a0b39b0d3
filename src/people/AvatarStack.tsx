/*
 * Draws a row of overlapping circles: initials first, then the pictures, then a closing text such
 * as '+3'. Sizes and border colour are the same for all of them, and each part can be left out.
 */
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { FitText } from '../ui/FitText';
import type { Picture } from '../ui/Icon';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { colors, textStyles } from '../ui/theme';

type Props = {
  faces?: readonly Picture[];
  initials?: string;
  more?: string;
  size?: number;
  borderColor?: string;
};

const SAMPLE_FACES = [murnAssets.mFace3];

/**
 * Props left out fall back on sample content, so a caller with nothing to show has to say so:
 * faces={[]} draws no picture, while no faces at all draws the sample one. The same goes for empty
 * initials and more.
 */
export function AvatarStack({
  faces = SAMPLE_FACES,
  initials = 'AK',
  more = '+3',
  size = 24,
  borderColor = '#f8f8f8',
}: Props) {
  // The border lies inside the size: 24 points with a border of 2 leave 20 for the picture.
  const circle: ViewStyle = { width: size, height: size, borderRadius: size / 2, borderColor };
  return (
    <View style={styles.row}>
      {initials ? (
        <View style={[styles.circle, circle, styles.initials]}>
          <FitText allowFontScaling={false} style={[styles.text, styles.initialsText]}>
            {initials}
          </FitText>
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
          <FitText allowFontScaling={false} style={[styles.text, styles.moreText]}>
            {more}
          </FitText>
        </View>
      ) : null}
    </View>
  );
}

/**
 * The margin of -8 pulls each circle over the one before, and the row's padding gives back the
 * last overlap. Three circles of 24 take 3 × 16 + 8 = 56 points.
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
  // Over the face beside it, which would hide the second letter.
  initials: { zIndex: 1, backgroundColor: colors.indigo500 },
  more: { backgroundColor: colors.brand },
  // Narrower than the circle, whose curve would cut the outer letters.
  text: { ...textStyles.bodySmallStrong, width: '80%', textAlign: 'center' },
  initialsText: { color: colors.white },
  moreText: { color: colors.onBrand },
});
