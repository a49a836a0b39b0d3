/*
 * Draws two pictures that overlap inside one square, tilted 10 degrees in opposite directions. The
 * pair takes no touches, so a press reaches what lies behind it.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Image } from '../ui/Image';
import { unspoken } from '../ui/unspoken';

type Props = { first: number; second: number; size: number; style?: StyleProp<ViewStyle> };

/** The two teams of a game in one square, the one the title names first in front. */
export const TeamBalloonPair = memo(function TeamBalloonPair({
  first,
  second,
  size,
  style,
}: Props) {
  // At size 100 each picture is 68 wide, so the two share a middle of 36. The first is rendered
  // last, which puts it on top.
  const edge = { width: 0.68 * size, height: 0.68 * size };
  return (
    <View style={[{ width: size, height: size }, styles.pair, style]} {...unspoken}>
      <Image source={second} contentFit="contain" style={[styles.second, edge]} />
      <Image source={first} contentFit="contain" style={[styles.first, edge]} />
    </View>
  );
});

const styles = StyleSheet.create({
  pair: { pointerEvents: 'none' },
  second: { position: 'absolute', top: 0, right: 0, transform: [{ rotate: '10deg' }] },
  first: { position: 'absolute', bottom: 0, left: 0, transform: [{ rotate: '-10deg' }] },
});
