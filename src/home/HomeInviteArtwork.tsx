/*
 * Draws the invitation picture in layers on a board of fixed size, then scales the whole board
 * until it covers the box it is given. The layers are placed in the board's own units and need not
 * know the real size. Children are painted in order, with the clouds at the back and the gloss in
 * front.
 */
import { StyleSheet, View } from 'react-native';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { colors } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { PROMO_HEIGHT, PROMO_RADIUS, PROMO_WIDTH } from './promoCard';

type Props = { width: number; height?: number };

/** The picture behind the invitation. */
export function HomeInviteArtwork({ width, height = PROMO_HEIGHT }: Props) {
  // The greater ratio wins, so the board covers the box both ways and may hang over in one. At
  // twice PROMO_WIDTH and plain PROMO_HEIGHT the scale is 2, and the board is one PROMO_HEIGHT too
  // tall.
  const scale = Math.max(width / PROMO_WIDTH, height / PROMO_HEIGHT);
  // Half of the difference, zero or negative, centres the board so that the box cuts off both
  // sides evenly. In the same example left is 0 and top is minus half of PROMO_HEIGHT.
  const place = {
    left: (width - PROMO_WIDTH * scale) / 2,
    top: (height - PROMO_HEIGHT * scale) / 2,
    transform: [{ scale }],
  };
  return (
    <View {...unspoken} style={[styles.box, { width, height }]}>
      <View style={[styles.board, place]}>
        <Image
          source={murnAssets.homePromoClouds}
          contentFit="fill"
          style={[styles.layer, styles.clouds]}
        />
        <Image source={murnAssets.homePromoHills} contentFit="fill" style={styles.layer} />
        <View style={[styles.layer, styles.shade]}>
          <Image source={murnAssets.homePromoGroundShade} contentFit="fill" style={styles.layer} />
        </View>
        <Image source={murnAssets.homePromoAtmosphere} contentFit="fill" style={styles.layer} />
        <View style={styles.friends}>
          <Image
            source={murnAssets.homePromoDistantMurn}
            contentFit="contain"
            style={styles.distant}
          />
          <Image
            source={murnAssets.homePromoMurn}
            contentFit="contain"
            contentPosition="bottom"
            style={styles.near}
          />
        </View>
        <View style={[styles.layer, styles.gloss]} />
      </View>
    </View>
  );
}

/**
 * The offsets worked out in place hold only while the board scales from its top left corner. Its
 * isolation keeps the overlay blend of the shade from mixing with what lies behind the board. The
 * near figure reaches 14 units below the friends box, which cuts it off there.
 */
const styles = StyleSheet.create({
  box: { borderRadius: PROMO_RADIUS, overflow: 'hidden', pointerEvents: 'none' },
  board: {
    position: 'absolute',
    width: PROMO_WIDTH,
    height: PROMO_HEIGHT,
    borderRadius: PROMO_RADIUS,
    backgroundColor: colors.white,
    overflow: 'hidden',
    transformOrigin: 'top left',
    isolation: 'isolate',
  },
  layer: StyleSheet.absoluteFill,
  clouds: { opacity: 0.7 },
  shade: { mixBlendMode: 'overlay' },
  friends: {
    position: 'absolute',
    left: 176,
    top: 0,
    width: 193,
    height: PROMO_HEIGHT,
    overflow: 'hidden',
  },
  distant: { position: 'absolute', left: 8, top: 50, width: 50, height: 50 },
  near: { position: 'absolute', left: 48, bottom: -14, width: 142, height: 142 },
  gloss: {
    borderRadius: PROMO_RADIUS,
    boxShadow:
      'inset 0px 2px 6px 0px rgba(255,255,255,0.7), inset 0px 1px 0px 0px rgba(255,255,255,0.9)',
  },
});
