/*
 * Shows the viewer's note field on a market page, closed as a one-line row or open as a text input
 * with a post button. Text, hint, posting flag and the open replace question come in through the
 * composer prop, and edits and taps go back through its functions. Once open, the input sits in a
 * wrapper that scrolls the page's scroll view so that the field clears the keyboard, both when the
 * keyboard appears and when the text grows.
 */
import { type ReactNode, type RefObject, useCallback, useEffect, useRef } from 'react';
import { Keyboard, type ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { ActionDialog, type ActionDialogModel } from '../../ui/ActionDialog';
import { AlertText } from '../../ui/AlertText';
import { growingField } from '../../ui/growingField';
import { Icon } from '../../ui/Icon';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { Spinner } from '../../ui/Spinner';
import { colors, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { usePage } from '../page';
import type { useNoteComposer } from './useNoteComposer';

const INVITATION = 'What’s your prediction?';
/**
 * Extra offset handed to the scroll responder, so that the field stops 12 points above the
 * keyboard instead of touching it.
 */
const ABOVE_KEYBOARD = 12;

type Props = {
  composer: ReturnType<typeof useNoteComposer>;
  scrollRef: RefObject<ScrollView | null>;
};

/**
 * The draft lives in the composer and not in the input, so the closed row can show it again in
 * place of the invitation. While a note is posting only the button is disabled; typing goes on,
 * and submit copes with text that changed meanwhile. The replace dialog also needs the page to be
 * focused: an unanswered question stays in the composer and shows again when focus returns.
 */
export function NoteComposer({ composer, scrollRef }: Props) {
  const { isOpen, open, text, write, hint, posting, submit, replacing, answer } = composer;
  const { focused } = usePage();
  return (
    <View style={styles.block}>
      {isOpen ? (
        <LiftedField scrollRef={scrollRef}>
          {(onGrow) => (
            <>
              <TextInput
                autoFocus
                multiline
                {...growingField.props}
                value={text}
                onChangeText={write}
                onContentSizeChange={onGrow}
                placeholder={INVITATION}
                placeholderTextColor={colors.textMid}
                accessibilityLabel="Your note"
                selectionColor={colors.textHigh}
                style={styles.input}
              />
              <InteractionPressable
                accessibilityRole="button"
                accessibilityLabel={posting ? 'Posting note' : 'Post note'}
                accessibilityState={{ busy: posting }}
                disabled={posting}
                hitSlop={6}
                onPress={withHaptic(submit)}
                style={styles.post}
              >
                {posting ? <Spinner size={16} color={colors.white} /> : <Plus />}
              </InteractionPressable>
            </>
          )}
        </LiftedField>
      ) : (
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel={INVITATION}
          onPress={withHaptic(open)}
          style={styles.field}
        >
          <Text numberOfLines={1} style={styles.invitation}>
            {text || INVITATION}
          </Text>
          <View style={styles.post}>
            <Plus />
          </View>
        </InteractionPressable>
      )}
      <AlertText text={hint} style={styles.hint} />
      <ActionDialog
        dialog={replacing && focused ? replaceDialog(answer) : null}
        onClose={() => {}}
        onDismiss={() => answer(false)}
      />
    </View>
  );
}

/**
 * Both actions must call answer, because submit is waiting on that promise and posting stays true
 * until it settles.
 */
const replaceDialog = (answer: (mayReplace: boolean) => void): ActionDialogModel => ({
  title: 'Replace your note?',
  message: 'This trade already has a note of yours. The new one takes its place.',
  layout: 'row',
  actions: [
    { label: 'Keep it', onPress: () => answer(false) },
    { label: 'Replace', tone: 'primary', onPress: () => answer(true) },
  ],
});

const Plus = () => <Icon source={murnAssets.mIconPlusLg} size={16} color={colors.white} />;

/**
 * The children are a function because the wrapper owns the scrolling while the input inside it is
 * what notices growth; onGrow links the two.
 */
type LiftedProps = Pick<Props, 'scrollRef'> & {
  children: (onGrow: () => void) => ReactNode;
};

/** Keeps itself in sight above the keyboard, also while it grows. */
function LiftedField({ scrollRef, children }: LiftedProps) {
  const field = useRef<View>(null);
  const lift = useCallback(() => {
    // A frame requested by onGrow may run after the field has unmounted, when the ref is null
    // again.
    if (!field.current) return;
    scrollRef.current
      ?.getScrollResponder()
      .scrollResponderScrollNativeHandleToKeyboard(field.current, ABOVE_KEYBOARD, true);
  }, [scrollRef]);
  // The scroll view learns the keyboard's place from the same event, just before.
  useEffect(() => {
    const listener = Keyboard.addListener('keyboardDidShow', lift);
    return () => listener.remove();
  }, [lift]);
  // Growth with the keyboard hidden needs no scroll. Otherwise the lift waits for the next
  // animation frame instead of measuring inside the size event.
  const onGrow = () => {
    if (Keyboard.isVisible()) requestAnimationFrame(lift);
  };
  return (
    <View ref={field} style={[styles.field, styles.openField]}>
      {children(onGrow)}
    </View>
  );
}

/**
 * The sizes depend on each other: the 36 high button plus 8 padding above and below gives the 52
 * minimum height, and the radius of 26 is half of that, so a one-line field has fully round ends.
 * When open, flex-end keeps the button at the bottom while the input grows up to 144.
 */
const styles = StyleSheet.create({
  block: { gap: 8 },
  field: {
    minHeight: 52,
    padding: 8,
    paddingLeft: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderRadius: 26,
    backgroundColor: colors.neutral,
  },
  openField: { alignItems: 'flex-end' },
  invitation: { flex: 1, ...textStyles.body, color: colors.textMid },
  input: {
    flex: 1,
    minHeight: 36,
    maxHeight: 144,
    paddingVertical: 6,
    paddingHorizontal: 0,
    ...textStyles.body,
    color: colors.textHigh,
    outlineStyle: 'solid',
    outlineWidth: 0,
    ...growingField.style,
  },
  post: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primary,
  },
  hint: { paddingHorizontal: 16, ...textStyles.caption, color: colors.red600 },
});
