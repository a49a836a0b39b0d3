import { Image as PlatformImage, type ImageProps as PlatformImageProps } from 'expo-image';
import { type Ref, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet } from 'react-native';
import { sameValue } from '../lib/sameValue';
import { bundledCopy } from './bundledImages';

export type ImageProps = PlatformImageProps & { ref?: Ref<PlatformImage> };

// A parent that builds an equal record on each render must not make the picture load again.
export function useStableValue<T>(value: T): T {
  const held = useRef(value);
  if (held.current !== value && !sameValue(held.current, value)) held.current = value;
  return held.current;
}

// A copy that becomes ready later is left alone: swapping it in would make the picture blink.
export function useDrawnSource(source: ImageProps['source'], tinted: boolean) {
  const choice = useRef<{ source: typeof source; copy: ReturnType<typeof bundledCopy> }>(null);
  if (choice.current === null || choice.current.source !== source) {
    choice.current = { source, copy: bundledCopy(source, tinted) };
  }
  return choice.current.copy;
}

function ImageView({ ref, style, source, placeholder, onLayout, ...rest }: ImageProps) {
  const stableStyle = useStableValue(style);
  const stableSource = useStableValue(source);
  const stablePlaceholder = useStableValue(placeholder);
  const tint = rest.tintColor ?? StyleSheet.flatten(stableStyle)?.tintColor;
  const copy = useDrawnSource(stableSource, tint != null);

  // The platform view applies tint and fit to a copy only when its inputs change after layout.
  const handsOverAgain =
    copy !== null && (tint != null || (rest.contentFit != null && rest.contentFit !== 'cover'));
  const hasLayout = useRef(false);
  const [, renderAgain] = useState(false);
  const handleLayout = (event: LayoutChangeEvent) => {
    if (!hasLayout.current) {
      hasLayout.current = true;
      if (handsOverAgain) renderAgain(true);
    }
    onLayout?.(event);
  };

  return (
    <PlatformImage
      {...rest}
      // The browser's view reads a tint only from here, not from the style.
      tintColor={typeof tint === 'string' ? tint : rest.tintColor}
      {...(handsOverAgain && hasLayout.current ? { priority: rest.priority ?? 'normal' } : null)}
      ref={ref}
      style={stableStyle}
      source={copy ?? stableSource}
      placeholder={stablePlaceholder}
      onLayout={handleLayout}
    />
  );
}

export const Image = Object.assign(ImageView, {
  loadAsync: PlatformImage.loadAsync,
  prefetch: PlatformImage.prefetch,
});
