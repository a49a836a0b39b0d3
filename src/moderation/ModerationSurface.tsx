/*
 * Draws the safety dialog for one target as a single card that moves from a menu to a report form
 * or a block confirmation. The step and the typed reason live here, while progress, error and
 * success come from the controller's state. Buttons call the controller, and the state it
 * publishes next redraws the card; a success text takes the place of the steps. Closing goes
 * through the overlay motion, which is given the controller's close, and is refused while a
 * request is on its way.
 */
import { useState } from 'react';
import { Animated, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import type { ModerationTarget } from '../people/moderationSlot';
import { AlertText } from '../ui/AlertText';
import { InteractionPressable } from '../ui/InteractionPressable';
import { KeyboardRoom } from '../ui/KeyboardRoom';
import { MotionResize } from '../ui/MotionResize';
import { Overlay } from '../ui/Overlay';
import { motion, overlaySurfaceStyle, useOverlayMotion } from '../ui/overlayMotion';
import { CONTROL_BORDER, colors, fonts, textStyles } from '../ui/theme';
import { useDraft } from '../ui/useDraft';
import { useUpdateMotion } from '../ui/useUpdateMotion';
import { withHaptic } from '../ui/withHaptic';
import {
  LONGEST_REPORT,
  type ModerationController,
  type ModerationState,
  reportPrefix,
} from './controller';

/**
 * The dialog starts at 'menu', and the other two are entered from there. No button leads back:
 * Cancel closes the whole dialog.
 */
type Mode = 'menu' | 'report' | 'block';

type Props = { controller: ModerationController; state: ModerationState; target: ModerationTarget };
type SurfaceProps = Props & {
  /** Another screen lies over the one it was opened on. */
  covered: boolean;
};

/**
 * Keyed by Mode, so adding a mode without giving it a title fails to compile; the same holds for
 * the texts below.
 */
const titles: Record<Mode, (target: ModerationTarget) => string> = {
  menu: () => 'Content options',
  report: ({ label }) => `Report ${label}`,
  block: () => 'Block account?',
};

const texts: Record<Mode, (target: ModerationTarget) => string> = {
  menu: ({ authorName }) => `Actions for ${authorName}`,
  report: () =>
    'Tell the moderation team what happened. Include enough detail to review this content.',
  block: ({ authorName }) =>
    `You and ${authorName} will stop seeing each other’s social content. Following connections will be removed. You can unblock them in Profile.`,
};

export function ModerationSurface({ controller, state, target, covered }: SurfaceProps) {
  const { loading, error, success } = state;
  const [mode, setMode] = useState<Mode>('menu');
  // Kept here: a covered layer forgets what it holds.
  const [reason, setReason] = useState('');
  // Follows the trimmed words, which are what the controller sends, so a space added at either end
  // does not count as a different report.
  const draft = useDraft(reason.trim());
  // The controller's methods work on closed-over variables and not on `this`, so they can be
  // handed over bare, here and to the buttons below.
  const { progress, dismiss, closing } = useOverlayMotion(controller.close);
  // Success counts as a step of its own, because mode stays at 'report' or 'block' when the
  // request is confirmed.
  const change = useUpdateMotion(success ? 'confirmed' : mode);
  // The controller refuses to close while busy, so without this check the card would start to
  // leave while its target stayed set.
  const close = () => {
    // As it is now: a request may have begun since this was drawn.
    if (!controller.getState().busy) dismiss();
  };
  return (
    <Overlay
      visible={!covered}
      animationType="none"
      onRequestClose={close}
      aria-label={titles[mode](target)}
    >
      <View style={[styles.layer, closing && styles.untouchable]}>
        <Animated.View style={[styles.dim, { opacity: progress }]} />
        <View style={styles.middle}>
          <Animated.View
            accessibilityViewIsModal
            style={[styles.card, overlaySurfaceStyle(progress, closing, motion.dialogOffset)]}
          >
            <ScrollView
              bounces={false}
              keyboardShouldPersistTaps="handled"
              showsVerticalScrollIndicator={false}
            >
              <MotionResize>
                <Animated.View style={[styles.column, { opacity: change }]}>
                  <Text accessibilityRole="header" style={styles.title}>
                    {success ? 'Request confirmed' : titles[mode](target)}
                  </Text>
                  <Text style={styles.text}>{success ?? texts[mode](target)}</Text>
                  {loading ? <Text style={styles.text}>Loading your safety settings…</Text> : null}
                  <AlertText text={error} style={styles.error} />
                  {mode === 'report' && !success ? (
                    <ReportForm
                      busy={state.busy}
                      target={target}
                      reason={reason}
                      onType={setReason}
                      onSend={() => controller.report(reason, draft)}
                    />
                  ) : (
                    <Choices {...{ controller, state, target, mode, setMode }} />
                  )}
                  <DialogButton
                    label={success ? 'Done' : 'Cancel'}
                    disabled={state.busy}
                    onPress={close}
                  />
                </Animated.View>
              </MotionResize>
            </ScrollView>
          </Animated.View>
        </View>
        <KeyboardRoom />
      </View>
    </Overlay>
  );
}

type ChoicesProps = Props & { mode: Mode; setMode: (mode: Mode) => void };

/**
 * Gives the buttons for the menu and the block step. The order of the checks matters: success
 * empties every step, then the block step is settled, so what follows concerns the menu alone.
 */
function Choices({ controller, state, target, mode, setMode }: ChoicesProps) {
  const { viewerId, blocked, loading, busy, success } = state;
  // Also reached from the report step, as the form gives way to this once the report is confirmed;
  // only Done is left then.
  if (success) return null;
  if (mode === 'block') {
    return (
      <DialogButton
        label={busy ? 'Blocking…' : 'Confirm block'}
        danger
        disabled={busy}
        onPress={controller.block}
      />
    );
  }
  // Without a viewer id the controller sends no report or block, so neither is offered. During the
  // load the card already says so; Retry appears only once the load has ended without an id.
  if (viewerId === null) {
    return loading ? null : <DialogButton label="Retry" onPress={controller.refresh} />;
  }
  // A guild keeps its menu after its owner is blocked, so the author may be on the list already;
  // reporting is then the only choice.
  return (
    <>
      <DialogButton label={`Report ${target.label}`} onPress={() => setMode('report')} />
      {blocked.includes(target.authorId) ? null : (
        <DialogButton label="Block account" danger onPress={() => setMode('block')} />
      )}
    </>
  );
}

type ReportFormProps = {
  busy: boolean;
  target: ModerationTarget;
  /**
   * As typed, with its white space; the controller trims it before sending.
   */
  reason: string;
  onType: (reason: string) => void;
  onSend: () => void;
};

function ReportForm({ busy, target, reason, onType, onSend }: ReportFormProps) {
  // The prefix counts towards the limit: a context of 'Trade 7' puts the 9 characters of 'Trade 7:
  // ' in front, which leaves 500 - 9 = 491 to type. The floor of 1 keeps the limit positive under
  // a very long context, where the controller's own length check then refuses the report.
  return (
    <>
      <TextInput
        accessibilityLabel="Reason for report"
        multiline
        editable={!busy}
        maxLength={Math.max(1, LONGEST_REPORT - reportPrefix(target).length)}
        placeholder="Spam, harassment, unsafe content…"
        placeholderTextColor={colors.textLow}
        value={reason}
        onChangeText={onType}
        style={styles.field}
      />
      <DialogButton
        label={busy ? 'Sending…' : 'Send report'}
        disabled={busy || !reason.trim()}
        onPress={onSend}
      />
    </>
  );
}

type DialogButtonProps = {
  label: string;
  /**
   * Any result is accepted, so methods that return a promise, such as block and refresh, fit as
   * well as plain functions.
   */
  onPress: () => unknown;
  disabled?: boolean;
  danger?: boolean;
};

/**
 * `danger` changes the colour of the label and nothing else; asking before a block is the work of
 * the separate block step.
 */
function DialogButton({ label, onPress, disabled = false, danger = false }: DialogButtonProps) {
  return (
    <InteractionPressable
      job={label}
      accessibilityRole="button"
      disabled={disabled}
      feedback="opacity"
      onPress={withHaptic(onPress)}
      style={[styles.button, disabled && styles.disabled]}
    >
      <Text style={[styles.label, danger && styles.danger]}>{label}</Text>
    </InteractionPressable>
  );
}

/**
 * While the card is closing, the whole layer takes no touches, so no button can be pressed on the
 * way out. The card's height is capped, and longer content scrolls inside it.
 */
const styles = StyleSheet.create({
  layer: { flex: 1 },
  untouchable: { pointerEvents: 'none' },
  dim: {
    ...StyleSheet.absoluteFill,
    backgroundColor: 'rgba(0,0,0,0.45)',
    pointerEvents: 'none',
  },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  card: {
    width: '100%',
    maxWidth: 360,
    maxHeight: '85%',
    borderRadius: 32,
    overflow: 'hidden',
    backgroundColor: colors.white,
  },
  column: { padding: 20, paddingTop: 24, gap: 12 },
  title: { ...textStyles.heading, fontFamily: fonts.headingBold, color: colors.textHigh },
  text: { ...textStyles.bodySmall, color: colors.textMid },
  error: { ...textStyles.bodySmall, color: colors.redText },
  field: {
    ...textStyles.body,
    minHeight: 112,
    maxHeight: 200,
    padding: 12,
    borderRadius: 16,
    color: colors.textHigh,
    textAlignVertical: 'top',
    ...CONTROL_BORDER,
  },
  button: {
    minHeight: 48,
    paddingHorizontal: 16,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  disabled: { opacity: 0.45 },
  label: { ...textStyles.subheading, color: colors.textHigh },
  danger: { color: colors.redText },
});
