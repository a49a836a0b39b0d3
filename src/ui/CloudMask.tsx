import MaskedView from '@react-native-masked-view/masked-view';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Image } from './Image';

export type CloudMaskProps = {
  /** A picture of the app, drawn at this size. */
  mask: number;
  width: number;
  height: number;
  children: ReactNode;
};

/** Shows its children only where the mask is opaque. */
export function CloudMask({ mask, width, height, children }: CloudMaskProps) {
  return (
    <MaskedView
      androidRenderingMode="software"
      style={styles.fill}
      maskElement={<Image source={mask} contentFit="contain" style={{ width, height }} />}
    >
      {children}
    </MaskedView>
  );
}

const styles = StyleSheet.create({ fill: StyleSheet.absoluteFill });
