/*
 * Lets the viewer replace their referral code. The typed text is brought into shape on each
 * change, checked against the rule, and sent to the server. Only when that succeeds does the
 * locally held code change and the sheet get to close. A refusal appears under the field, or goes
 * to the parent if the sheet is already gone.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInput } from 'react-native';
import { changeReferralCode } from '../people/ownAccount';
import { ApiError } from '../server/apiError';
import { setReferralCode } from '../server/endpoints/accounts';
import { Cta } from '../ui/Cta';
import { motion } from '../ui/overlayMotion';
import { Sheet } from '../ui/Sheet';
import { TextField } from '../ui/TextField';
import { useMounted } from '../ui/useMounted';
import { useSaving } from '../ui/useSaving';

const RULE = 'Use 4–12 letters, numbers, hyphens or underscores.';
/**
 * Anchored at both ends, so the whole text has to fit: AB-1 passes, while ABC is too short and
 * ab-1 fails for its case.
 */
const isCode = (text: string) => /^[A-Z0-9_-]{4,12}$/.test(text);

function refusalOf(error: unknown): string {
  // Any other kind of error leaves both names undefined and so ends in the general message. A
  // taken code is tested before the status, so it keeps its own message even with a 400.
  const { status, code } = error instanceof ApiError ? error : {};
  if (code === 'REFERRAL_CODE_TAKEN') return 'That code is taken. Try another.';
  return status === 400 ? RULE : 'Your code wasn’t changed. Try again.';
}

type Props = {
  userId: string;
  code: string;
  onClose: () => void;
  /** Hears why a change failed that was still under way when the sheet was put away. */
  onUnsaved: (text: string) => void;
};

export function ReferralCodeSheet({ userId, code, onClose, onUnsaved }: Props) {
  // Starts as the present code, and Save stays off until the text differs from it.
  const [text, setText] = useState(code);
  const [refusal, setRefusal] = useState<string | null>(null);
  const { saving, save } = useSaving();
  const isHere = useMounted();
  const field = useRef<TextInput>(null);

  // Android opens no keyboard for a field that asks before the sheet's own window has focus.
  useEffect(() => {
    const opened = setTimeout(() => field.current?.focus(), motion.enter);
    // Stops the pending focus if the sheet goes away first.
    return () => clearTimeout(opened);
  }, []);

  const change = async () => {
    try {
      // Has to come first: when it rejects, the next line is skipped and the old code stays in use
      // locally.
      await setReferralCode(userId, text);
      changeReferralCode(text);
      // Returned, not called, so closing is left to save. A failure returns nothing, which keeps
      // the sheet open.
      return onClose;
    } catch (error) {
      (isHere() ? setRefusal : onUnsaved)(refusalOf(error));
    }
  };

  return (
    <Sheet title="Change your code" onClose={onClose} avoidKeyboard bodyStyle={styles.body}>
      <TextField
        ref={field}
        label="Referral code"
        value={text}
        onChangeText={(next) => {
          // What is shown is exactly what gets sent: typing " ab_1" leaves AB_1.
          setText(next.toUpperCase().trim());
          setRefusal(null);
        }}
        editable={!saving}
        maxLength={12}
        autoCapitalize="characters"
        autoCorrect={false}
        autoComplete="off"
        note={refusal ?? `${RULE} Your old code stops working.`}
        wrong={refusal !== null}
      />
      <Cta
        label={saving ? 'Saving…' : 'Save'}
        loading={saving}
        disabled={!isCode(text) || text === code}
        onPress={() => void save(change)}
      />
    </Sheet>
  );
}

const styles = StyleSheet.create({ body: { gap: 20 } });
