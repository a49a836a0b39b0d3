import { type RefObject, useCallback, useEffect, useRef } from 'react';
import {
  Keyboard,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ScrollView,
  type View,
} from 'react-native';

/** Props of a scroll view that keep a part of it above the footer until somebody scrolls. */
export function useClearOfFooter(part: RefObject<View | null> | undefined, footer: number) {
  const view = useRef<ScrollView>(null);
  const place = useRef({ offset: 0, given: 0 });

  const clear = useCallback(() => {
    // A keyboard covers the footer, and the phone itself keeps the field above it.
    if (Keyboard.isVisible()) return;
    const frame = view.current?.getNativeScrollRef();
    const { offset, given } = place.current;
    if (!frame || !part?.current || Math.abs(offset - given) > 1) return;
    let end = 0;
    // One right after the other: the sheet may still be sliding in.
    part.current.measureInWindow((_x, top, _width, height) => {
      end = top + height;
    });
    frame.measureInWindow((_x, top, _width, height) => {
      const covered = end - (top + height - footer);
      // Before it is laid out, everything lies at the top.
      if (height === 0 || covered <= 0) return;
      place.current.given = offset + covered;
      view.current?.scrollTo({ y: offset + covered, animated: false });
    });
  }, [part, footer]);

  // Another part may take the place of the last one without a change in height.
  useEffect(clear, [clear]);

  const onScroll = useCallback(({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    place.current.offset = nativeEvent.contentOffset.y;
  }, []);

  // A phone that is turned or unfolded changes the frame alone.
  return { ref: view, onScroll, onContentSizeChange: clear, onLayout: clear };
}
