/*
 * Draws the top of the insights screen in three pieces: the sky, the profit headline over it, and
 * the sheet that explains the figure. They hold no state. The headline reports its measured height
 * through onHeight, and the parent feeds that back into the height of the sky, so the picture
 * grows with the text. A tap on the chips only calls onDetails; whether the sheet is shown is up
 * to the parent.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { FitText } from '../ui/FitText';
import { Icon } from '../ui/Icon';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { Sheet } from '../ui/Sheet';
import { colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { withHaptic } from '../ui/withHaptic';
import type { PnlHeadline } from './pnlHeadline';

/** The sky behind the top of the screen. */
export function InsightsSky({ height }: { height: number }) {
  // Later pictures lie over earlier ones. The two cloud layers hang from the top, while the coin
  // and the figure are placed from the bottom edge and move down as the height grows.
  return (
    <View {...unspoken} style={[styles.sky, { height }]}>
      <LinearGradient colors={['#9db8d6', '#dfe8f1']} style={StyleSheet.absoluteFill} />
      <Image source={murnAssets.coPodiumSoft} contentFit="cover" style={styles.soft} />
      <Image source={murnAssets.coPodiumOverlay} contentFit="cover" style={styles.clouds} />
      <Image source={murnAssets.inHeroCoin} contentFit="contain" style={styles.coin} />
      <Image source={murnAssets.inHeroMurn} contentFit="contain" style={styles.murn} />
    </View>
  );
}

/**
 * The parent stores what onHeight reports and ignores zero. The sky lies outside the headline's
 * layout, so resizing it can't set off another measurement.
 */
type Props = { headline: PnlHeadline; onDetails: () => void; onHeight: (height: number) => void };

/** The answer to "how am I doing?", and a way to see what it rests on. */
export function PnlHeader({ headline, onDetails, onHeight }: Props) {
  // Chips and details belong together: the chips are what is seen, and the details, joined by
  // spaces, are what a screen reader says for the button. Without chips there is no button, and so
  // no way to the sheet. Both serve as React keys, so no text may occur twice in its list.
  const { figure, tone, caption, chips, details } = headline;
  // A loss turns the figure red and the triangle upside down, as there is only one picture,
  // pointing up. A gain keeps the picture's own colour, and with other tones there is no triangle.
  const isLoss = tone === 'loss';
  return (
    <View
      onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}
      style={styles.headline}
    >
      <FitText accessibilityRole="header" style={[styles.figure, isLoss && styles.loss]}>
        {figure}
      </FitText>
      <View style={styles.captionRow}>
        {isLoss || tone === 'gain' ? (
          <View style={isLoss && styles.down}>
            <Icon
              source={murnAssets.inTriUp}
              size={10}
              color={isLoss ? colors.redText : undefined}
            />
          </View>
        ) : null}
        <Text style={styles.caption}>{caption}</Text>
      </View>
      {chips.length > 0 ? (
        <InteractionPressable
          feedback="opacity"
          hitSlop={8}
          accessibilityRole="button"
          accessibilityLabel={details.join(' ')}
          accessibilityHint="Opens P&L calculation details"
          onPress={withHaptic(onDetails)}
          style={styles.chips}
        >
          {chips.map((chip) => (
            <Text key={chip} style={styles.chip}>
              {chip}
            </Text>
          ))}
          <View style={styles.info}>
            <Text allowFontScaling={false} style={styles.infoText}>
              i
            </Text>
          </View>
        </InteractionPressable>
      ) : null}
    </View>
  );
}

/**
 * Mounted only while it is open, so closing means that the parent takes it away after onClose.
 * Each detail becomes a paragraph of its own.
 */
export function PnlDetails({ details, onClose }: { details: string[]; onClose: () => void }) {
  return (
    <Sheet title="About this P&L" onClose={onClose} bodyStyle={styles.details}>
      {details.map((detail) => (
        <Text key={detail} style={styles.detail}>
          {detail}
        </Text>
      ))}
    </Sheet>
  );
}

/**
 * The headline's side padding of 68 clears the pictures. The one on the right is 88 wide and hangs
 * 20 over the edge, which leaves 68 in view; the coin on the left ends at 20 + 40 = 60. At the
 * lowest headline of 136, the coin's box reaches 88 + 40 = 128 above the sky's bottom.
 */
const styles = StyleSheet.create({
  sky: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    overflow: 'hidden',
    borderBottomLeftRadius: 32,
    borderBottomRightRadius: 32,
    pointerEvents: 'none',
  },
  soft: { position: 'absolute', top: -40, left: -60, width: 520, height: 470, opacity: 0.5 },
  clouds: { position: 'absolute', top: 20, left: -120, width: 640, height: 456, opacity: 0.55 },
  coin: {
    position: 'absolute',
    left: 20,
    bottom: 88,
    width: 40,
    height: 40,
    transform: [{ rotate: '-14deg' }],
  },
  murn: {
    position: 'absolute',
    right: -20,
    bottom: 16,
    width: 88,
    height: 88,
    transform: [{ rotate: '8deg' }, { scaleX: -1 }],
  },
  // High enough for the notes, so that a change of period moves nothing.
  headline: { minHeight: 136, alignItems: 'center', paddingTop: 16, paddingHorizontal: 68 },
  figure: { ...textStyles.hero, fontVariant: ['tabular-nums'], color: colors.textHigh },
  loss: { color: colors.red600 },
  captionRow: { marginTop: 2, flexDirection: 'row', alignItems: 'center', gap: 6 },
  down: { transform: [{ rotate: '180deg' }] },
  caption: { ...textStyles.bodySmallStrong, color: colors.slate600 },
  chips: {
    marginTop: 10,
    marginBottom: 20,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    alignItems: 'center',
    gap: 6,
  },
  chip: {
    ...textStyles.badge,
    overflow: 'hidden',
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderRadius: 11,
    backgroundColor: colors.alphaWhite60,
    color: colors.textHigh,
  },
  info: {
    width: 22,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.alphaWhite60,
  },
  infoText: { ...textStyles.badge, color: colors.textHigh },
  details: { gap: 12, alignItems: 'flex-start' },
  detail: { ...textStyles.body, color: colors.slate600 },
});
