import { type ComponentProps, memo } from 'react';
import { Image } from './Image';

export type Picture = ComponentProps<typeof Image>['source'];

type Props = { source: Picture; size: number; color?: string; mirrored?: boolean };

/** A built-in glyph drawn whole in a square, in its own colours unless one is given. */
export const Icon = memo(function Icon({ source, size, color, mirrored = false }: Props) {
  return (
    <Image
      source={source}
      contentFit="contain"
      tintColor={color}
      style={{ width: size, height: size, transform: mirrored ? [{ scaleX: -1 }] : undefined }}
    />
  );
});
