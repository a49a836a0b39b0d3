import MaskedView from '@react-native-masked-view/masked-view';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Image } from './Image';
import { murnAssets } from './murnAssets';

/** Shows its children only where the header's cloud mask is opaque. */
export function CloudMask({ children }: { children: ReactNode }) {
  return (
    <MaskedView
      androidRenderingMode="software"
      style={styles.fill}
      maskElement={
        <Image source={murnAssets.homeHeaderMask} contentFit="contain" style={styles.mask} />
      }
    >
      {children}
    </MaskedView>
  );
}

const styles = StyleSheet.create({
  fill: StyleSheet.absoluteFill,
  mask: { width: 393, height: 277.951 },
});
