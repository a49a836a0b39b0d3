import { memo } from 'react';
import { type ImageStyle, type StyleProp, StyleSheet, View } from 'react-native';
import { Image } from '../ui/Image';
import { usePicture } from '../ui/usePicture';
import { marketArtworkFor } from './artwork';

type Props = {
  /** Address of the market's own picture. */
  uri?: string | null;
  /** A picture of the app that stands in for it. */
  thumb?: number | null;
  /** Chooses the artwork that shows when there is neither, or when they cannot be drawn. */
  category?: string | null;
  style?: StyleProp<ImageStyle>;
  bundledStyle?: StyleProp<ImageStyle>;
};

export const MarketImage = memo(function MarketImage({
  uri,
  thumb,
  category,
  style,
  bundledStyle,
}: Props) {
  const address = uri?.trim() || null;
  const source = address ?? thumb ?? null;
  const picture = usePicture(source);
  const artwork = marketArtworkFor(category);
  if (!picture) {
    return (
      <View style={[style, styles.frame, { backgroundColor: artwork.background }]}>
        <Image
          source={artwork.source}
          contentFit="contain"
          recyclingKey={`genre-${artwork.source}`}
          style={[StyleSheet.absoluteFill, { transform: [{ scale: artwork.scale }] }]}
        />
      </View>
    );
  }

  return (
    <Image
      {...picture}
      contentFit="cover"
      placeholder={address === null ? undefined : artwork.source}
      placeholderContentFit="contain"
      recyclingKey={String(source)}
      style={address === null ? [style, bundledStyle] : style}
    />
  );
});

const styles = StyleSheet.create({ frame: { overflow: 'hidden' } });
