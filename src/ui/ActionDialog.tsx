/*
 * Shows a titled card with a button for each action, and settles the order between closing and
 * acting. The owner holds `dialog` and clears it in `onClose`. An ordinary action runs right after
 * that call. An action with `opensScreen` is parked in a ref while a held copy of the model keeps
 * the overlay mounted, until the overlay or a fallback timer reports that it is gone.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { CloseArea } from './CloseArea';
import { DimPressable } from './DimPressable';
import { Overlay } from './Overlay';
import { Pressable } from './Pressable';
import { colors, fonts, textStyles } from './theme';
import { unspoken } from './unspoken';
import { withHaptic } from './withHaptic';

export type DialogAction = {
  /** Also identifies the action among its siblings. */
  label: string;
  tone?: 'primary' | 'destructive';
  onPress?: () => void;
  /** Runs `onPress` only once the dialog is gone, so that no screen opens under it. */
  opensScreen?: boolean;
};

export type ActionDialogModel = {
  title: string;
  message?: string;
  layout?: 'row' | 'column';
  actions: readonly DialogAction[];
};

/** Some platforms never report that a modal has closed. */
export const DISMISS_FALLBACK_MS = 700;

type Props = {
  dialog: ActionDialogModel | null;
  onClose: () => void;
  /** In place of `onClose` when the person leaves without choosing. */
  onDismiss?: () => void;
};

/**
 * The backdrop, the close area and the system's close request all end in `onDismiss`, which is
 * `onClose` unless given. Choosing an action calls `onClose` only.
 */
export function ActionDialog({ dialog, onClose, onDismiss = onClose }: Props) {
  // A narrow window leaves 24 points on each side of the card: a width of 360 gives 312, and from
  // 368 on it stays at 320. The height ends 96 points short of the window, and longer content
  // scrolls.
  const { width, height } = useWindowDimensions();
  // The last model, kept for drawing after the owner has set `dialog` to null. Without it the
  // overlay would unmount before it could report its dismissal.
  const [held, setHeld] = useState<ActionDialogModel | null>(null);
  // A ref, because nothing drawn depends on it and `settle` can stay the same function throughout.
  const pending = useRef<(() => void) | undefined>(undefined);

  // Reached from the overlay or from the timer, whichever is first. The action is cleared before
  // it runs, so a second call finds nothing to do.
  const settle = useCallback(() => {
    const run = pending.current;
    pending.current = undefined;
    setHeld(null);
    run?.();
  }, []);

  // Runs only while a model is held. `settle` clears that model, and the cleanup then cancels a
  // timer that has not fired yet.
  useEffect(() => {
    if (!held) return;
    const timer = setTimeout(settle, DISMISS_FALLBACK_MS);
    return () => clearTimeout(timer);
  }, [held, settle]);

  const choose = (action: DialogAction) => {
    // The buttons stay on screen while the overlay fades out. With `dialog` already null, a second
    // tap must not run another action.
    if (!dialog) return;
    if (action.opensScreen) {
      // The action and the model are both stored before `onClose`, so they are in place when the
      // owner takes the dialog away.
      pending.current = action.onPress;
      setHeld(dialog);
      onClose();
      return;
    }
    // Closing comes first so that the action may set another dialog. The other way round,
    // `onClose` would clear the new one.
    onClose();
    action.onPress?.();
  };
  const close = () => {
    // A tap or close request during the fade must not report a second dismissal.
    if (dialog) onDismiss();
  };

  // A new dialog takes precedence over the held one. After an ordinary action or a dismissal
  // nothing is held, so the overlay is removed at once.
  const model = dialog ?? held;
  if (!model) return null;
  const inRow = model.layout === 'row';
  return (
    <Overlay
      visible={dialog !== null}
      animationType="fade"
      onRequestClose={close}
      onDismiss={settle}
      aria-label={model.title}
    >
      <View accessibilityViewIsModal style={styles.root}>
        <View style={styles.below} />
        <View
          tabIndex={-1}
          style={[styles.card, { width: Math.min(320, width - 48), maxHeight: height - 96 }]}
        >
          <ScrollView
            bounces={false}
            style={styles.scroll}
            contentContainerStyle={styles.content}
            showsVerticalScrollIndicator={false}
          >
            <Text accessibilityRole="header" style={styles.title}>
              {model.title}
            </Text>
            {model.message ? <Text style={styles.message}>{model.message}</Text> : null}
            <View style={[styles.actions, inRow && styles.row]}>
              {model.actions.map((action) => (
                <ActionButton
                  key={action.label}
                  action={action}
                  wide={inRow}
                  onPress={() => choose(action)}
                />
              ))}
            </View>
          </ScrollView>
        </View>
        <Pressable {...unspoken} tabIndex={-1} onPress={close} style={styles.backdrop} />
        <CloseArea onPress={close} />
      </View>
    </Overlay>
  );
}

type ButtonProps = { action: DialogAction; wide: boolean; onPress: () => void };

/**
 * `wide` makes the buttons in a row share its width equally. A destructive action changes only the
 * colour of its text, while a primary one changes the fill as well.
 */
function ActionButton({ action, wide, onPress }: ButtonProps) {
  return (
    <DimPressable
      pressedOpacity={0.7}
      onPress={withHaptic(onPress)}
      style={[styles.action, wide && styles.wide, action.tone === 'primary' && styles.primary]}
    >
      <Text
        numberOfLines={1}
        style={[
          styles.label,
          action.tone === 'primary' && styles.onPrimary,
          action.tone === 'destructive' && styles.destructive,
        ]}
      >
        {action.label}
      </Text>
    </DimPressable>
  );
}

/**
 * The root lays its children out from the bottom up, so `below`, the first child, takes the space
 * under the card. `scroll` may shrink but not grow: a short text keeps the card small, and a long
 * one scrolls within the maximum height.
 */
const styles = StyleSheet.create({
  root: { flex: 1, flexDirection: 'column-reverse', alignItems: 'center' },
  below: { flex: 1 },
  // Drawn over the backdrop but placed before it, so that focus starts on the card.
  card: {
    zIndex: 1,
    backgroundColor: colors.white,
    borderRadius: 32,
    overflow: 'hidden',
    outlineWidth: 0,
    outlineStyle: 'solid',
  },
  scroll: { flexGrow: 0, flexShrink: 1 },
  content: { padding: 20, paddingTop: 24 },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: colors.scrimHigh },
  title: {
    ...textStyles.subheading,
    fontFamily: fonts.semibold,
    fontSize: 17,
    letterSpacing: -0.34,
    color: colors.textHigh,
    textAlign: 'center',
  },
  message: {
    marginTop: 6,
    ...textStyles.bodySmall,
    letterSpacing: -0.28,
    color: colors.textMid,
    textAlign: 'center',
  },
  actions: { marginTop: 18, gap: 8 },
  row: { flexDirection: 'row' },
  action: {
    minHeight: 48,
    borderRadius: 24,
    paddingHorizontal: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  wide: { flex: 1 },
  primary: { backgroundColor: colors.primary },
  label: { ...textStyles.subheading, color: colors.textHigh },
  onPrimary: { color: colors.white },
  destructive: { color: colors.redText },
});
