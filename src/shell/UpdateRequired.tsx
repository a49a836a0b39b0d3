/*
 * Draws a welcome scene and, over it, a sheet that explains the update and opens the download. One
 * animated position, 1 for away and 0 for shown, moves both the sheet and the hero, so they can't
 * drift apart. A tap, a timer or reduced motion brings the sheet in, and the first of them starts
 * the slide. The sheet's measured height flows back into the hero's lift and the wash behind the
 * sheet.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useCallback, useEffect, useRef, useState } from 'react';
import { Animated, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import Svg, { Path } from 'react-native-svg';
import { openLink } from '../platform/links';
import { DimPressable } from '../ui/DimPressable';
import { nativeDriver } from '../ui/nativeDriver';
import { Pressable } from '../ui/Pressable';
import { pageColumn } from '../ui/pageWidth';
import { CARD_SURFACE, colors, fonts, textStyles } from '../ui/theme';
import { useLatest } from '../ui/useLatest';
import { useReduceMotion } from '../ui/useReduceMotion';
import { useSceneScale, useWelcomeFlight, WelcomeScene } from '../ui/WelcomeScene';
import {
  heroLift,
  WELCOME_FLY_AT,
  WELCOME_SHEET_AT,
  WELCOME_SHEET_EASING,
} from '../ui/welcomeFlight';
import { withHaptic } from '../ui/withHaptic';

const SHEET_MS = 620;
/**
 * The style places the wash this far above the sheet, and `Wash` adds the same length to its
 * height. Both must use one value, or the colour stops would shift.
 */
const WASH_RISE = 160;

/** An address as people read it: without scheme, "www." and closing slashes. */
export function downloadHost(address: string): string {
  return address
    .replace(/^[a-z]+:\/\//i, '')
    .replace(/^www\./i, '')
    .replace(/\/+$/, '');
}

/** Covers the whole app while the installed build is too old. */
export function UpdateRequired({ downloadUrl }: { downloadUrl: string }) {
  const { height } = useWindowDimensions();
  const { top } = useSafeAreaInsets();
  // Zero until the first layout. The lift and the wash are then worked out again with the real
  // height.
  const [sheetHeight, setSheetHeight] = useState(0);
  const { flight, position, shown, showSheet } = useScene();
  // At position 1 the hero stands unmoved and the sheet lies a full window height below its place.
  // At 0 the hero has risen by `lift` and the sheet has arrived.
  const lift = heroLift(useSceneScale(), height, sheetHeight);

  // A tap anywhere brings the sheet in early. The surface is no control of its own, so it stays
  // out of the tab order and isn't one accessible element that would swallow the button inside.
  return (
    <Pressable accessible={false} tabIndex={-1} onPress={showSheet} style={styles.screen}>
      <WelcomeScene
        flight={flight}
        heroShift={position.interpolate({ inputRange: [0, 1], outputRange: [-lift, 0] })}
      />
      <Animated.View
        onLayout={({ nativeEvent }) => setSheetHeight(nativeEvent.layout.height)}
        style={[
          styles.sheet,
          {
            maxHeight: height - top,
            transform: [
              {
                translateY: position.interpolate({ inputRange: [0, 1], outputRange: [0, height] }),
              },
            ],
          },
        ]}
      >
        <Wash sheetHeight={sheetHeight} />
        <SheetContent downloadUrl={downloadUrl} reachable={shown} />
      </Animated.View>
    </Pressable>
  );
}

function useScene() {
  const reduceMotion = useReduceMotion();
  const flight = useWelcomeFlight();
  const { flyIn } = flight;
  // Starts at 1, with the sheet out of sight. The initializer keeps the same animated value over
  // all renders.
  const [position] = useState(() => new Animated.Value(1));
  const [shown, setShown] = useState(false);
  // A ref changes at once, while state would change only with the next render, and two calls in
  // between would both start the slide.
  const started = useRef(false);

  const showSheet = useCallback(() => {
    // Stands before the guard, so each call reaches the flight, even when the sheet is already up.
    flyIn();
    if (started.current) return;
    started.current = true;
    // Set when the slide starts, not when it ends, so the button can take keyboard focus right
    // away.
    setShown(true);
    Animated.timing(position, {
      toValue: 0,
      duration: reduceMotion === true ? 0 : SHEET_MS,
      easing: WELCOME_SHEET_EASING,
      useNativeDriver: nativeDriver,
    }).start();
  }, [flyIn, position, reduceMotion]);

  // The timer calls whichever `showSheet` is current when it fires, and so uses the motion setting
  // of that moment. As a dependency of the timer effect, `showSheet` would restart both waits
  // whenever that setting changed.
  const latest = useLatest(showSheet);
  useEffect(() => {
    // Nothing flies then, so there is nothing to wait for.
    if (reduceMotion === true) showSheet();
  }, [reduceMotion, showSheet]);

  useEffect(() => {
    const timers = [
      setTimeout(flyIn, WELCOME_FLY_AT),
      setTimeout(() => latest.current(), WELCOME_SHEET_AT),
    ];
    // Stops both timers on unmount, so that neither acts on a screen that is gone.
    return () => timers.forEach(clearTimeout);
  }, [flyIn, latest]);

  return { flight, position, shown, showSheet };
}

function Wash({ sheetHeight }: { sheetHeight: number }) {
  // The gradient wants fractions, but the fade should keep its length in points whatever the
  // sheet's height. With a sheet of 440 the wash is 600 high and the stops lie at 0.225 and about
  // 0.367. With one not yet measured it counts as 161, and the last of them is capped at 1.
  const height = WASH_RISE + Math.max(sheetHeight, 1);
  return (
    <LinearGradient
      colors={['rgba(250,250,250,0)', 'rgba(250,250,250,0.85)', colors.bg, colors.bg]}
      locations={[0, Math.min(135 / height, 1), Math.min(220 / height, 1), 1]}
      style={styles.wash}
    />
  );
}

function SheetContent({ downloadUrl, reachable }: { downloadUrl: string; reachable: boolean }) {
  const insets = useSafeAreaInsets();
  const [note, setNote] = useState('');
  const host = downloadHost(downloadUrl);
  const download = async () => {
    // The note of an earlier failure goes before the new attempt, so a success leaves none behind.
    setNote('');
    try {
      await openLink(downloadUrl);
    } catch {
      // The failure ends here, and the host is written out so that it can be typed by hand.
      setNote(`Couldn’t open your browser. Go to ${host} to download Murn.`);
    }
  };

  // The scroll view may shrink but not grow: short content sets the sheet's height, and long
  // content scrolls once the sheet reaches its `maxHeight`.
  return (
    <ScrollView
      bounces={false}
      showsVerticalScrollIndicator={false}
      style={styles.scroll}
      contentContainerStyle={[styles.content, pageColumn, { paddingBottom: insets.bottom + 12 }]}
    >
      <Text accessibilityRole="header" style={styles.title}>
        Update Murn
      </Text>
      <Text style={styles.body}>
        This version of Murn is out of date. Download the new version to keep using Murn.
      </Text>
      <View style={styles.card}>
        <Step number={1}>
          <Text style={styles.stepText}>
            Tap <Text style={styles.strong}>Download update</Text>
          </Text>
        </Step>
        <Step number={2}>
          <Text style={styles.stepText}>Open the file when it finishes</Text>
        </Step>
        <Step number={3}>
          <Text style={styles.stepText}>
            Tap <Text style={styles.strong}>Update</Text>. You stay signed in.
          </Text>
        </Step>
      </View>
      <Text style={styles.reassurance}>Your balance, positions and sign-in stay as they are.</Text>
      <DimPressable
        pressedOpacity={0.85}
        accessibilityRole="button"
        tabIndex={reachable ? 0 : -1}
        onPress={withHaptic(download)}
        style={styles.button}
      >
        <Svg width={18} height={18} viewBox="0 0 18 18" fill="none">
          <Path
            d="M9 2.5v9M5 7.8l4 4 4-4M3 15.2h12"
            stroke="#fff"
            strokeWidth={1.8}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        </Svg>
        <Text style={styles.buttonLabel}>Download update</Text>
      </DimPressable>
      {note ? (
        <Text accessibilityLiveRegion="polite" style={styles.note}>
          {note}
        </Text>
      ) : null}
      <Text style={styles.source}>Downloads from {host}</Text>
    </ScrollView>
  );
}

/**
 * Each step after the first draws the line above itself, so three steps have two lines. The digit
 * ignores the font scale because its badge has a fixed size.
 */
function Step({ number, children }: { number: number; children: React.ReactNode }) {
  return (
    <View style={[styles.step, number > 1 && styles.divided]}>
      <View style={styles.badge}>
        <Text allowFontScaling={false} style={styles.number}>
          {number}
        </Text>
      </View>
      {children}
    </View>
  );
}

/**
 * Where `textStyles` is spread, the keys after it win, as `fontFamily` does in `number`.
 */
const styles = StyleSheet.create({
  screen: {
    ...StyleSheet.absoluteFill,
    overflow: 'hidden',
    backgroundColor: colors.bg,
    cursor: 'auto',
  },
  sheet: { position: 'absolute', left: 0, right: 0, bottom: 0 },
  wash: { position: 'absolute', left: 0, right: 0, top: -WASH_RISE, bottom: 0 },
  scroll: { flexGrow: 0, flexShrink: 1 },
  content: { paddingHorizontal: 16, alignItems: 'center' },
  title: {
    ...textStyles.display,
    color: colors.textHigh,
    textAlign: 'center',
  },
  body: {
    marginTop: 8,
    ...textStyles.body,
    letterSpacing: -0.3,
    color: colors.textMid,
    textAlign: 'center',
  },
  card: {
    alignSelf: 'stretch',
    marginTop: 20,
    paddingHorizontal: 16,
    backgroundColor: colors.white,
    borderRadius: 20,
    ...CARD_SURFACE,
  },
  step: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 12 },
  divided: { borderTopWidth: 1, borderTopColor: colors.borderLow },
  badge: {
    width: 26,
    height: 26,
    borderRadius: 13,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primary,
  },
  number: { ...textStyles.captionStrong, fontFamily: fonts.semibold, color: colors.white },
  stepText: {
    flex: 1,
    ...textStyles.body,
    color: colors.textHigh,
  },
  strong: { fontFamily: fonts.semibold },
  reassurance: {
    marginTop: 16,
    ...textStyles.captionStrong,
    color: colors.textMid,
    textAlign: 'center',
  },
  button: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 56,
    marginTop: 16,
    borderRadius: 28,
    backgroundColor: colors.primary,
  },
  buttonLabel: { ...textStyles.bodyStrong, color: colors.white },
  note: {
    marginTop: 12,
    ...textStyles.caption,
    color: colors.redText,
    textAlign: 'center',
  },
  source: {
    marginTop: 12,
    ...textStyles.bodySmallStrong,
    color: colors.textMid,
    textAlign: 'center',
  },
});
