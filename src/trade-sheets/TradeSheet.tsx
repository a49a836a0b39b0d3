import {
  cloneElement,
  isValidElement,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useState,
} from 'react';
import { Animated, type LayoutChangeEvent, ScrollView, StyleSheet, View } from 'react-native';
import { dismissOnDrag } from '../ui/browserPress';
import { KeyboardRoom } from '../ui/KeyboardRoom';
import { overlaySurfaceStyle, useOverlayMotion } from '../ui/overlayMotion';
import { pageColumn, WIDEST_PAGE } from '../ui/pageWidth';
import { SheetBackdrop } from '../ui/SheetBackdrop';
import { colors } from '../ui/theme';
import { useAndroidBack } from '../ui/useAndroidBack';
import { useClearOfFooter } from './useClearOfFooter';

type Props = {
  /** Called once the sheet has left. Without it the sheet can't be left. */
  onClose?: () => void;
  children?: ReactNode;
  /** Floats over the sheet's lower end: a `SwipeFooter`, a `SheetFooter` or a row of buttons. */
  footer?: ReactNode;
  background?: ReactNode;
  /** Fills the height, and keeps the content clear of a footer of any height. */
  expanded?: boolean;
  /** False where one sheet takes the place of another. */
  animateEntrance?: boolean;
  /** Opens with this part of the content in sight, also where a small phone's footer would cover it. */
  inSight?: RefObject<View | null>;
};

const LEAST_CLEARANCE = 152;

type Measured = { onLayout?: (event: LayoutChangeEvent) => void };

/** The sheet that every trade screen is drawn on, over the screen that opened it. */
export function TradeSheet({
  onClose,
  children,
  footer,
  background,
  expanded = false,
  animateEntrance = true,
  inSight,
}: Props) {
  const { progress, dismiss, closing } = useOverlayMotion(onClose, animateEntrance);
  const [clearance, setClearance] = useState(LEAST_CLEARANCE);
  const sight = useClearOfFooter(inSight, clearance);
  useAndroidBack(dismiss);

  const measured = (element: ReactElement<Measured>) =>
    cloneElement(element, {
      onLayout: (event) => {
        const height = Math.ceil(event.nativeEvent.layout.height);
        setClearance(Math.max(LEAST_CLEARANCE, height + 16));
        element.props.onLayout?.(event);
      },
    });

  const fill = expanded && styles.fill;
  return (
    <View accessibilityViewIsModal style={[styles.root, closing && styles.untouchable]}>
      <Animated.View style={[styles.column, overlaySurfaceStyle(progress, closing)]}>
        <View style={styles.peek} />
        <View style={[styles.body, pageColumn, fill]}>
          <View style={[styles.surface, fill]}>
            {background}
            <ScrollView
              {...sight}
              style={expanded ? styles.fill : styles.fitted}
              contentContainerStyle={[styles.content, { paddingBottom: clearance }]}
              showsVerticalScrollIndicator={false}
              keyboardShouldPersistTaps="handled"
              keyboardDismissMode={dismissOnDrag}
            >
              {children}
            </ScrollView>
            <KeyboardRoom />
            {expanded && isValidElement<Measured>(footer) ? measured(footer) : footer}
          </View>
        </View>
      </Animated.View>
      <SheetBackdrop progress={progress} onPress={dismiss} />
    </View>
  );
}

const styles = StyleSheet.create({
  root: { flex: 1 },
  untouchable: { pointerEvents: 'none' },
  // Drawn over the backdrop but placed before it, so that focus starts on the sheet.
  column: {
    zIndex: 1,
    position: 'absolute',
    top: 64,
    bottom: 0,
    left: 0,
    right: 0,
    alignItems: 'center',
    justifyContent: 'flex-end',
    pointerEvents: 'box-none',
  },
  peek: {
    width: '94%',
    maxWidth: 0.94 * WIDEST_PAGE,
    height: 62,
    marginBottom: -48,
    borderTopLeftRadius: 32,
    borderTopRightRadius: 32,
    backgroundColor: colors.alphaWhite60,
  },
  body: {
    flexShrink: 1,
    backgroundColor: colors.bg,
    borderTopLeftRadius: 48,
    borderTopRightRadius: 48,
    shadowColor: colors.black,
    shadowOpacity: 0.06,
    shadowRadius: 12,
    shadowOffset: { width: 0, height: -4 },
    elevation: 12,
  },
  surface: {
    flexShrink: 1,
    overflow: 'hidden',
    borderTopLeftRadius: 48,
    borderTopRightRadius: 48,
  },
  fill: { flex: 1 },
  fitted: { flexGrow: 0, flexShrink: 1 },
  content: { paddingTop: 28, paddingHorizontal: 16, gap: 32, alignItems: 'stretch' },
});
