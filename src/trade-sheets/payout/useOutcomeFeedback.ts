/*
 * Gives one haptic signal when an action the person started has ended. The returned function arms
 * it, and the effect fires once work has stopped with an error or a final outcome.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import type { RedemptionOutcome } from '../../money/redemptions';
import { haptics } from '../../platform/haptics';

const FEEDBACK = {
  confirmed: haptics.success,
  failed: haptics.error,
  partial: haptics.warning,
  not_sent: haptics.warning,
} as const;

type Options = { busy: boolean; error: string | null; outcome: RedemptionOutcome | null };

/** Armed by what the person does, and felt once when it has come to an end. */
export function useOutcomeFeedback({ busy, error, outcome }: Options): () => void {
  const armed = useRef(false);
  useFocusEffect(
    useCallback(
      () => () => {
        // Leaving the screen disarms it, so a result that arrives later isn't felt elsewhere.
        armed.current = false;
      },
      [],
    ),
  );
  useEffect(() => {
    const ending = outcome !== null && outcome !== 'pending' ? outcome : null;
    if (!armed.current || busy || !(error || ending)) return;
    armed.current = false;
    // An error goes first, even when an outcome from before is still set.
    if (error) haptics.error();
    else if (ending) FEEDBACK[ending]();
  }, [busy, error, outcome]);
  return useCallback(() => {
    armed.current = true;
  }, []);
}
