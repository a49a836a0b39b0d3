import { useState } from 'react';
import {
  type LayoutChangeEvent,
  ScrollView,
  type ScrollViewProps,
  type StyleProp,
  type ViewStyle,
} from 'react-native';

/** Tells whether a row has anything to scroll. Where it hasn't, drags are for the pager behind it. */
export function useNestedRow() {
  const [width, setWidth] = useState(0);
  const [content, setContent] = useState(0);
  return {
    nestedScrollEnabled: content > width + 1,
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width),
    onContentSizeChange: (contentWidth: number) => setContent(contentWidth),
  };
}

type Props = Omit<ScrollViewProps, 'style' | 'horizontal'> & { style?: StyleProp<ViewStyle> };

/** A row that scrolls sideways inside pages that do so too. */
export function NestedRowScrollView(props: Props) {
  return (
    <ScrollView
      showsHorizontalScrollIndicator={false}
      scrollsToTop={false}
      keyboardShouldPersistTaps="handled"
      {...props}
      horizontal
      {...useNestedRow()}
    />
  );
}
