/*
 * Draws the bar of buttons at a sheet's lower end: a main button, an optional second one before
 * it, and a note. `SheetFooter` first decides whether to show the blank placeholder; otherwise it
 * turns `tone` and `disabled` into one look that picks both fill and ink. Each button drops its
 * press handler when disabled and wraps it in `withHaptic` when not. `loading` changes the drawing
 * and the announced busy state but leaves the press handler in place.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { FitText } from '../ui/FitText';
import { FooterBar, FooterSlot } from '../ui/FooterBar';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { TradeLoadingIndicator } from './TradeLoadingIndicator';

/** Holds a sheet's `SwipeConfirm`. */
export const SwipeFooter = ({ children }: { children: ReactNode }) => (
  <FooterBar>{children}</FooterBar>
);

/**
 * These names are the keys of `FILLS` and `INKS`, so the type checker asks for both colours when a
 * tone is added.
 */
type Tone = 'green' | 'red' | 'dark' | 'muted';

type SecondaryProps = {
  label: string;
  onPress: () => void;
  /** As a `Cta` has them. */
  figures?: string;
  disabled?: boolean;
  /**
   * Sizes the button by its own label with wider padding, where it would otherwise take a share of
   * the bar.
   */
  compact?: boolean;
};

type Props = {
  label: string;
  onPress?: () => void;
  /**
   * Holds only while the button is enabled. Passing 'muted' by itself greys the button but leaves
   * it pressable.
   */
  tone?: Tone;
  disabled?: boolean;
  /** Only a look: disable it too, to keep presses out. */
  loading?: boolean;
  secondary?: SecondaryProps;
  /** Stands over the buttons. */
  note?: string | null;
  /** A blank button, while it isn't known yet which one belongs here. */
  placeholder?: boolean;
  /**
   * Handed to the bar in both branches. An expanded `TradeSheet` puts its own handler here to
   * measure the footer's height, so a branch without it would leave the sheet's clearance out of
   * date.
   */
  onLayout?: (event: LayoutChangeEvent) => void;
};

export function SheetFooter({
  label,
  onPress,
  tone = 'green',
  disabled = false,
  loading = false,
  secondary,
  note,
  placeholder = false,
  onLayout,
}: Props) {
  // Returns before the note, the second button and `onPress` are looked at, so none of them shows
  // or works meanwhile. The label isn't drawn, but a screen reader still hears it as a busy,
  // disabled button.
  if (placeholder) {
    return (
      <FooterBar veiled={false} onLayout={onLayout}>
        <View
          accessible
          accessibilityRole="button"
          accessibilityLabel={label}
          accessibilityState={{ disabled: true, busy: true }}
          style={[styles.button, styles.share, styles.plain]}
        />
      </FooterBar>
    );
  }
  // Disabled beats the tone: a red button that is disabled takes the muted fill and the muted ink
  // together.
  const look = disabled ? 'muted' : tone;
  // The gradient and the shine come before the indicator and the label so that they lie beneath
  // them. The gradient covers the fill, and `loadingLabel` stands last in its list so that its
  // dark green wins over the ink of the look.
  return (
    <FooterBar note={note} onLayout={onLayout}>
      {secondary ? <Secondary {...secondary} /> : null}
      <FooterSlot>
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel={label}
          accessibilityState={{ disabled, busy: loading }}
          onPress={disabled ? undefined : withHaptic(onPress)}
          style={[styles.button, { backgroundColor: FILLS[look] }, loading && styles.loading]}
        >
          {loading ? (
            <>
              <LinearGradient
                colors={['#f2fff5', '#ddf5e5', '#c7ead4']}
                locations={[0, 0.42, 1]}
                style={styles.glow}
              />
              <View style={styles.shine} />
              <TradeLoadingIndicator size={20} />
            </>
          ) : null}
          <FitText
            minimumFontScale={LEAST_SCALE}
            style={[styles.label, { color: INKS[look] }, loading && styles.loadingLabel]}
          >
            {label}
          </FitText>
        </InteractionPressable>
      </FooterSlot>
    </FooterBar>
  );
}

function Secondary({ label, onPress, figures, disabled = false, compact }: SecondaryProps) {
  // `compact` does two things that belong together: it switches off the slot's share of the width,
  // and its padding of 24 replaces the 12 of `button`, since the later style wins.
  return (
    <FooterSlot share={!compact}>
      <InteractionPressable
        job={label}
        figures={figures}
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityState={{ disabled }}
        onPress={disabled ? undefined : withHaptic(onPress)}
        style={[styles.button, styles.plain, compact && styles.compact]}
      >
        <FitText minimumFontScale={LEAST_SCALE} style={styles.plainLabel}>
          {label}
        </FitText>
      </InteractionPressable>
    </FooterSlot>
  );
}

/** Two buttons share the width of a small phone. */
const LEAST_SCALE = 0.65;

const FILLS: Record<Tone, string> = {
  green: colors.green100,
  red: colors.red100,
  dark: colors.primary,
  muted: colors.disabled,
};

const INKS: Record<Tone, string> = {
  green: colors.green,
  red: colors.redText,
  dark: colors.white,
  muted: colors.onDisabled,
};

/**
 * The radius of 28 is half the least height of 56, which makes the ends round. `glow` and `shine`
 * repeat that radius to follow the button's shape.
 */
const styles = StyleSheet.create({
  button: {
    minHeight: 56,
    paddingHorizontal: 12,
    borderRadius: 28,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
  },
  share: { flex: 1 },
  plain: { backgroundColor: colors.neutral },
  compact: { paddingHorizontal: 24 },
  plainLabel: { ...textStyles.heading, flexShrink: 1, color: colors.textHigh },
  label: { ...textStyles.heading, flexShrink: 1 },
  loading: {
    borderWidth: 1,
    borderColor: '#b4d9c0',
    shadowColor: colors.green700,
    shadowOpacity: 0.12,
    shadowRadius: 10,
    shadowOffset: { width: 0, height: 4 },
  },
  loadingLabel: { ...textStyles.subheading, color: colors.greenDark },
  glow: { ...StyleSheet.absoluteFill, borderRadius: 28 },
  shine: {
    position: 'absolute',
    top: 2,
    left: 8,
    right: 8,
    height: '45%',
    borderRadius: 28,
    backgroundColor: 'rgba(255,255,255,0.36)',
  },
});
