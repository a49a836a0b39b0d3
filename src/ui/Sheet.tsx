import { BlurView } from 'expo-blur';
import { type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import {
  Animated,
  KeyboardAvoidingView,
  Modal,
  PanResponder,
  Platform,
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { nativeDriver } from './nativeDriver';
import { motion, overlaySurfaceStyle, useOverlayMotion } from './overlayMotion';
import { colors, fonts } from './theme';
import { useReduceMotion } from './useReduceMotion';

type Props = {
  title?: string;
  /** Called once the sheet has closed; the owner then unmounts it. */
  onClose?: () => void;
  children?: ReactNode;
  scroll?: boolean;
  bodyStyle?: StyleProp<ViewStyle>;
  avoidKeyboard?: boolean;
  fullHeight?: boolean;
};

const HEIGHT_SHARE = 0.88;
const CLOSE_DISTANCE = 120;
const CLOSE_SPEED = 0.6;

const AnimatedBlur = Animated.createAnimatedComponent(BlurView);

export function Sheet({
  title,
  onClose,
  children,
  scroll = true,
  bodyStyle,
  avoidKeyboard = false,
  fullHeight = false,
}: Props) {
  const insets = useSafeAreaInsets();
  const height = useWindowDimensions().height * HEIGHT_SHARE;
  const { progress, dismiss, closing } = useOverlayMotion(onClose);
  const { drag, handlers } = useDragToClose(dismiss, closing);
  const surface = overlaySurfaceStyle(progress, closing);
  const Root = avoidKeyboard ? KeyboardAvoidingView : View;

  const content = (
    <View style={[styles.body, fullHeight && styles.fill, bodyStyle]}>
      {title ? (
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
      ) : null}
      {children}
    </View>
  );
  const room = { paddingBottom: Math.max(insets.bottom, 20) + 36 };

  return (
    <Modal
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={dismiss}
      aria-label={title}
    >
      <Root
        style={[styles.root, closing && styles.untouchable]}
        {...(avoidKeyboard && Platform.OS === 'ios' ? { behavior: 'padding' as const } : null)}
      >
        <Animated.View
          accessibilityViewIsModal
          tabIndex={-1}
          style={[
            styles.panel,
            fullHeight ? { height } : { maxHeight: height },
            { opacity: surface.opacity, transform: [{ translateY: drag }, ...surface.transform] },
          ]}
        >
          {scroll ? (
            <ScrollView
              style={styles.scroll}
              contentContainerStyle={[styles.sides, room]}
              bounces={false}
              overScrollMode="never"
              showsVerticalScrollIndicator={false}
              keyboardShouldPersistTaps="handled"
            >
              {content}
            </ScrollView>
          ) : (
            <View style={[styles.plain, fullHeight && styles.fill, styles.sides, room]}>
              {content}
            </View>
          )}
          <View {...handlers} style={styles.grabZone}>
            <View style={styles.handle} />
          </View>
        </Animated.View>
        <AnimatedBlur intensity={12} tint="dark" style={[styles.behind, { opacity: progress }]} />
        <Animated.View style={[styles.behind, { opacity: progress }]}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Close"
            tabIndex={-1}
            onPress={dismiss}
            style={styles.scrim}
          />
        </Animated.View>
      </Root>
    </Modal>
  );
}

function useDragToClose(dismiss: () => void, closing: boolean) {
  const reduceMotion = useReduceMotion();
  const [drag] = useState(() => new Animated.Value(0));
  const latest = useRef({ dismiss, closing, reduceMotion });
  useLayoutEffect(() => {
    latest.current = { dismiss, closing, reduceMotion };
  });

  useEffect(() => {
    if (reduceMotion !== false) {
      drag.stopAnimation();
      drag.setValue(0);
    }
  }, [drag, reduceMotion]);
  // An owner that refuses to close gets its sheet back where it rests.
  useEffect(() => {
    if (!closing) drag.setValue(0);
  }, [closing, drag]);
  useEffect(() => () => drag.stopAnimation(), [drag]);

  const handlers = useMemo(() => {
    const rest = () => {
      if (latest.current.reduceMotion !== false) {
        drag.setValue(0);
        return;
      }
      Animated.timing(drag, {
        toValue: 0,
        duration: motion.exit,
        useNativeDriver: nativeDriver,
        isInteraction: false,
      }).start();
    };
    return PanResponder.create({
      onStartShouldSetPanResponder: () => !latest.current.closing,
      onMoveShouldSetPanResponder: (_, { dx, dy }) =>
        !latest.current.closing && dy > 4 && dy > Math.abs(dx),
      onPanResponderGrant: () => drag.stopAnimation(),
      onPanResponderMove: (_, { dy }) => {
        if (dy > 0) drag.setValue(dy);
      },
      onPanResponderRelease: (_, { dy, vy }) => {
        if (latest.current.closing) return;
        if (dy > CLOSE_DISTANCE || vy > CLOSE_SPEED) latest.current.dismiss();
        else rest();
      },
      onPanResponderTerminate: () => drag.setValue(0),
    }).panHandlers;
  }, [drag]);

  return { drag, handlers };
}

const styles = StyleSheet.create({
  root: { flex: 1, justifyContent: 'flex-end' },
  untouchable: { pointerEvents: 'none' },
  behind: StyleSheet.absoluteFill,
  scrim: { flex: 1, backgroundColor: 'rgba(17,17,17,0.2)' },
  // Drawn over the backdrop but placed before it, so that focus starts on the sheet.
  panel: {
    zIndex: 1,
    paddingTop: 28,
    backgroundColor: colors.bg,
    borderTopLeftRadius: 48,
    borderTopRightRadius: 48,
    shadowColor: '#000',
    shadowOpacity: 0.06,
    shadowRadius: 12,
    shadowOffset: { width: 0, height: -4 },
    elevation: 12,
    outlineWidth: 0,
    outlineStyle: 'solid',
  },
  scroll: { flexGrow: 0, flexShrink: 1 },
  plain: { flexShrink: 1 },
  fill: { flexGrow: 1, flexShrink: 1 },
  sides: { paddingHorizontal: 16 },
  body: { gap: 32, alignItems: 'center' },
  title: {
    fontFamily: fonts.headingBold,
    fontSize: 24,
    lineHeight: 34,
    letterSpacing: -0.5,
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
