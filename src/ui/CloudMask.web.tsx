/*
 * Masks its children with the CSS mask properties, under the same props as the native component.
 */
import { Asset } from 'expo-asset';
import { useMemo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { CloudMaskProps } from './CloudMask';

/** Shows its children only where the mask is opaque. */
export function CloudMask({ mask, width, height, children }: CloudMaskProps) {
  const masked = useMemo(() => {
    // `ViewStyle` doesn't know the mask properties, so the type is widened. `Asset.fromModule`
    // turns the picture's module number into an address that CSS can load.
    const style: ViewStyle & Record<`mask${string}`, string> = {
      maskImage: `url("${Asset.fromModule(mask).uri}")`,
      maskSize: `${width}px ${height}px`,
      maskRepeat: 'no-repeat',
    };
    return style;
  }, [mask, width, height]);
  return <View style={[styles.fill, masked]}>{children}</View>;
}

const styles = StyleSheet.create({ fill: StyleSheet.absoluteFill });
