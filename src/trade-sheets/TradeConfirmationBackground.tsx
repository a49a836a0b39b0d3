/*
 * Paints a sky picture and a small handle across the top of a sheet. It is absolute and takes no
 * touches, so the content that `TradeSheet` draws after it keeps its place and can still be
 * scrolled.
 */
import { StyleSheet, View } from 'react-native';
import { Image } from '../ui/Image';
import { unspoken } from '../ui/unspoken';
import { tradePlacementAssets } from './placementArt';

/** The sky behind an order: pass it as a sheet's `background`. */
export const TradeConfirmationBackground = () => (
  <View {...unspoken} style={styles.layer}>
    <Image source={tradePlacementAssets.sky} contentFit="fill" style={styles.sky} />
    <View style={styles.handle} />
  </View>
);

/**
 * The ratio fixes the height by the width: 391 wide gives 273 high.
 */
const styles = StyleSheet.create({
  layer: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
  sky: { width: '100%', aspectRatio: 391 / 273 },
  handle: {
    position: 'absolute',
    top: 12,
    alignSelf: 'center',
    width: 33,
    height: 4,
    borderRadius: 2,
    backgroundColor: 'rgba(255,255,255,0.4)',
  },
});
