/*
 * Shows a panel at the lower end of the screen over a backdrop, with an optional title, a body and
 * a footer that stays in place. A close request from the overlay, a drag, a tap on the backdrop or
 * close area and the function given to `children` all lead to the same `dismiss`. The height of
 * the footer is measured and fed back into the body as padding or margin, so that the end of the
 * content can be brought out from behind it.
 */
import { type ReactNode, useEffect, useState } from 'react';
import {
  Animated,
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { clearOfFooter } from './browserPress';
import { CloseArea } from './CloseArea';
import { FooterBar, FooterSlot } from './FooterBar';
import { KeyboardRoom } from './KeyboardRoom';
import { Overlay } from './Overlay';
import { overlaySurfaceStyle, useOverlayMotion } from './overlayMotion';
import { pageColumn } from './pageWidth';
import { SheetBackdrop } from './SheetBackdrop';
import { colors, textStyles } from './theme';
import { useDragToClose } from './useDragToClose';
import { useKeyboardVisible } from './useKeyboardHeight';

type Props = {
  title?: string;
  /** Called once the sheet has closed; the owner then unmounts it. */
  onClose?: () => void;
  /** A function is given the way to close the sheet as a tap beside it does. */
  children?: ReactNode | ((close: () => void) => ReactNode);
  /**
   * False puts the body in a plain view, so content that may outgrow the panel then has to bring
   * its own scrolling.
   */
  scroll?: boolean;
  bodyStyle?: StyleProp<ViewStyle>;
  /** For a sheet with a field: its content ends above the keyboard. */
  avoidKeyboard?: boolean;
  fullHeight?: boolean;
  /** Buttons that stay in sight over the lower end of a long sheet, and what stands over them. */
  footer?: ReactNode;
  /**
   * Drawn inside the footer bar, so it shows only where there is a `footer`.
   */
  footerNote?: string | null;
  /** It holds a button that closes it. */
  hasClose?: boolean;
};

/** Of the window's, at most. */
export const SHEET_HEIGHT = 0.88;

export function Sheet({
  title,
  onClose,
  children,
  scroll = true,
  bodyStyle,
  avoidKeyboard = false,
  fullHeight = false,
  footer,
  footerNote,
  hasClose = false,
}: Props) {
  const insets = useSafeAreaInsets();
  // On a window 800 high this is 704: the exact height with `fullHeight`, otherwise a ceiling
  // under which the panel is as high as its content.
  const height = useWindowDimensions().height * SHEET_HEIGHT;
  // The handlers below call `dismiss` and not `onClose`, which would skip the closing motion.
  const { progress, dismiss, closing } = useOverlayMotion(onClose);
  // Off while the sheet closes, so that a new drag can't move a panel that is already leaving.
  const { drag, gesture } = useDragToClose({
    distance: 120,
    speed: 0.6,
    slop: 4,
    comeBack: 'glide',
    enabled: !closing,
    onClose: dismiss,
  });
  // An owner that refuses to close gets its sheet back where it rests.
  useEffect(() => {
    // While the sheet is closing the offset is left alone, so a panel that was dragged down leaves
    // from where it was let go instead of jumping up first.
    if (!closing) drag.setValue(0);
  }, [closing, drag]);
  const surface = overlaySurfaceStyle(progress, closing);

  const content = (
    <View style={[styles.body, fullHeight && styles.fill, bodyStyle]}>
      {title ? (
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
      ) : null}
      {typeof children === 'function' ? children(dismiss) : children}
    </View>
  );
  // An inset of 34 gives 70; with no inset the floor of 20 gives 56.
  const roomBelow = Math.max(insets.bottom, 20) + 36;
  // Zero until the footer has been laid out, then corrected by its `onLayout`.
  const [footerHeight, setFooterHeight] = useState(0);
  // The hook stands first because it has to run on every render; after `&&` it would be skipped
  // for sheets that don't avoid the keyboard.
  const typing = useKeyboardVisible() && avoidKeyboard;
  // A footer 96 high gives the body 96 of padding. Without a footer the body gets `roomBelow`,
  // unless the sheet avoids the keyboard: then `KeyboardRoom` is given that space, and adding it
  // here would count it twice. In the scrolling body this padding is dropped while typing, when a
  // margin of the footer's height takes its place.
  const room = footer
    ? { paddingBottom: footerHeight }
    : !avoidKeyboard && { paddingBottom: roomBelow };

  return (
    <Overlay onRequestClose={dismiss} aria-label={title}>
      <View accessibilityViewIsModal style={[styles.root, closing && styles.untouchable]}>
        <Animated.View
          tabIndex={-1}
          style={[
            styles.panel,
            pageColumn,
            fullHeight ? { height } : { maxHeight: height },
            { opacity: surface.opacity, transform: [{ translateY: drag }, ...surface.transform] },
          ]}
        >
          <View style={[styles.column, fullHeight && styles.fill]}>
            {scroll ? (
              <ScrollView
                // Android scrolls a field to this view's lower end, where the footer would hide it.
                style={[
                  styles.scroll,
                  typing && { marginBottom: footerHeight },
                  clearOfFooter(footerHeight),
                ]}
                contentContainerStyle={[styles.sides, !typing && room]}
                bounces={false}
                overScrollMode="never"
                showsVerticalScrollIndicator={false}
                keyboardShouldPersistTaps="handled"
              >
                {content}
              </ScrollView>
            ) : (
              <View style={[styles.column, fullHeight && styles.fill, styles.sides, room]}>
                {content}
              </View>
            )}
            {footer ? (
              <FooterBar
                closed
                note={footerNote}
                tone="error"
                snug={typing}
                onLayout={({ nativeEvent }) => setFooterHeight(nativeEvent.layout.height)}
              >
                <FooterSlot>{footer}</FooterSlot>
              </FooterBar>
            ) : null}
          </View>
          {avoidKeyboard ? <KeyboardRoom atRest={footer ? 0 : roomBelow} /> : null}
          <GestureDetector gesture={gesture}>
            <View style={styles.grabZone}>
              <View style={styles.handle} />
            </View>
          </GestureDetector>
        </Animated.View>
        <SheetBackdrop progress={progress} onPress={dismiss} blur={12} />
        {hasClose ? null : <CloseArea onPress={dismiss} />}
      </View>
    </Overlay>
  );
}

/**
 * The reversed column puts the first child, the panel, at the bottom edge. `scroll` may shrink but
 * not grow, so a short sheet stays as low as its content and a long one scrolls within the height
 * limit. The grab zone lies over the top 32 of the panel, 4 more than the panel's top padding, so
 * it slightly overlaps the body.
 */
const styles = StyleSheet.create({
  root: { flex: 1, flexDirection: 'column-reverse' },
  untouchable: { pointerEvents: 'none' },
  // Drawn over the backdrop but placed before it, so that focus starts on the sheet.
  panel: {
    zIndex: 1,
    paddingTop: 28,
    backgroundColor: colors.bg,
    borderTopLeftRadius: 48,
    borderTopRightRadius: 48,
    shadowColor: colors.black,
    shadowOpacity: 0.06,
    shadowRadius: 12,
    shadowOffset: { width: 0, height: -4 },
    elevation: 12,
    outlineWidth: 0,
    outlineStyle: 'solid',
  },
  scroll: { flexGrow: 0, flexShrink: 1 },
  column: { flexShrink: 1 },
  fill: { flexGrow: 1, flexShrink: 1 },
  sides: { paddingHorizontal: 16 },
  body: { gap: 32, alignItems: 'center' },
  title: {
    ...textStyles.pageTitle,
    color: colors.textHigh,
    textAlign: 'center',
  },
  grabZone: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: 32,
    userSelect: 'none',
    alignItems: 'center',
    justifyContent: 'center',
  },
  handle: { width: 33, height: 4, borderRadius: 2, backgroundColor: 'rgba(0,0,0,0.4)' },
});
