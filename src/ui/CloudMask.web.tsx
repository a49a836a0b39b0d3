import { Asset } from 'expo-asset';
import { type ReactNode, useMemo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { murnAssets } from './murnAssets';

/** Shows its children only where the header's cloud mask is opaque. */
export function CloudMask({ children }: { children: ReactNode }) {
  const masked = useMemo(() => {
    const style: ViewStyle & Record<`mask${string}`, string> = {
      maskImage: `url("${Asset.fromModule(murnAssets.homeHeaderMask).uri}")`,
      maskSize: '393px 277.951px',
      maskRepeat: 'no-repeat',
    };
    return style;
  }, []);
  return <View style={[styles.fill, masked]}>{children}</View>;
}

const styles = StyleSheet.create({ fill: StyleSheet.absoluteFill });
