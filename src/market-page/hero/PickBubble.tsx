/*
 * Draws a bubble that tells what the viewer holds of an outcome: a badge, then up to three values
 * on one strip. The position is first reduced to a list of the values that exist, and both the
 * spoken label and the visible text are built from that list, so they agree. The bubble takes no
 * touches.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { VALUE_FIT, XXXL_FONT_SCALE } from '../../markets/textFit';
import { Badge } from '../../ui/Badge';
import { FitText } from '../../ui/FitText';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { colors, fonts, textStyles } from '../../ui/theme';

/** What the viewer holds of an outcome; one position unless `bets` says otherwise. */
export type MyPick = {
  /**
   * Left out, it counts as 1. The number is shown from 2 upwards.
   */
  bets?: number;
  /** Formatted, with its sign. */
  pnl: string | null;
  /**
   * Sets the colour of `pnl` alone; it is not derived from the sign in the text.
   */
  tone: 'up' | 'down' | 'flat';
  /** The average entry price, formatted. */
  entry: string | null;
};

const TONES = { up: colors.green, down: colors.red400, flat: colors.textMid };

/** Place it in the container that it is to overhang at the top right. */
export function myPickBubble(pick: MyPick, style?: StyleProp<ViewStyle>) {
  return <PickBubble pick={pick} style={style} />;
}

function PickBubble({ pick, style }: { pick: MyPick; style?: StyleProp<ViewStyle> }) {
  const { bets = 1, pnl, tone, entry } = pick;
  const label = bets > 1 ? 'My Picks' : 'My Pick';
  // Null and empty texts are dropped here. With 3 bets, a pnl of "+$4" and no entry, "3 bets" and
  // "+$4" remain, and the spoken label is "My Picks, 3 bets, +$4". The guard on `entry` prevents a
  // text such as "entry null".
  const values = [
    { key: 'bets', text: bets > 1 ? `${bets} bets` : null },
    { key: 'pnl', text: pnl, color: TONES[tone] },
    { key: 'entry', text: entry && `entry ${entry}` },
  ].filter(({ text }) => Boolean(text));

  // The values are nested in one `FitText`, so they are fitted together and not each at its own
  // size. Two spaces go before each value but the first. With no values the strip is left out, as
  // it would be an empty pill.
  return (
    <View
      testID="my-pick-bubble"
      accessible
      accessibilityLabel={[label, ...values.map(({ text }) => text)].join(', ')}
      role="group"
      style={[styles.bubble, style]}
    >
      <Image source={murnAssets.mBubbleTail} contentFit="fill" style={styles.tail} />
      <Badge
        label={label}
        icon={murnAssets.mIconCheck}
        tone="mint"
        textStyle={styles.label}
        maxFontSizeMultiplier={XXXL_FONT_SCALE}
      />
      {values.length > 0 ? (
        <View style={styles.values}>
          <FitText {...VALUE_FIT} maxFontSizeMultiplier={XXXL_FONT_SCALE} style={styles.text}>
            {values.map(({ key, text, color }, index) => (
              <Text key={key} style={color ? { color } : null}>
                {index > 0 ? '  ' : ''}
                {text}
              </Text>
            ))}
          </FitText>
        </View>
      ) : null}
    </View>
  );
}

/**
 * At its minimum height of 34 and a top of -26, the bubble overlaps its container by 8. The width
 * of 301 shrinks to the container's width where that is smaller.
 */
const styles = StyleSheet.create({
  bubble: {
    position: 'absolute',
    top: -26,
    right: 0,
    zIndex: 1,
    maxWidth: '100%',
    width: 301,
    minHeight: 34,
    paddingLeft: 6,
    paddingRight: 5,
    paddingVertical: 3,
    borderRadius: 999,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
    backgroundColor: '#e5f4e9',
    pointerEvents: 'none',
  },
  tail: { position: 'absolute', left: -7, bottom: 0, width: 22.5, height: 18.5 },
  label: { ...textStyles.body, fontFamily: fonts.headingBold },
  values: {
    flexShrink: 1,
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderRadius: 999,
    backgroundColor: colors.alphaWhite55,
  },
  text: {
    ...textStyles.caption,
    fontVariant: ['tabular-nums'],
    color: colors.textMid,
  },
});
