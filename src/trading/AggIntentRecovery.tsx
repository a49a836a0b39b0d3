/*
 * Checks at each focus whether the given user has a saved trade and, if so, offers a button that
 * takes it up again. The outer component does the reading and decides for whom the panel may
 * mount; the panel then draws itself only while useAggTrading reports a pending trade. A press
 * runs recover and, if a trade comes back, opens the routing screen for its order.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AlertText } from '../ui/AlertText';
import { PillButton } from '../ui/PillButton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { useLatest } from '../ui/useLatest';
import { readPendingTrade } from '../wallet/pendingTrade';
import { useAggTrading } from './useAggTrading';

/** Offers to look after a trade whose end isn't known, while there is one. */
export function AggIntentRecovery({ userId }: { userId: string | null }) {
  // The id of the user a trade was found for, not a flag: after a change of user the old result no
  // longer matches and the panel goes away at once.
  const [found, setFound] = useState<string | null>(null);
  useFocusEffect(
    useCallback(() => {
      if (userId === null) return;
      let isFocused = true;
      readPendingTrade(userId)
        // One that can't be read is one that needs looking after.
        .then(
          (trade) => trade !== null,
          () => true,
        )
        .then((isSaved) => isFocused && setFound(isSaved ? userId : null));
      // Runs on blur and when the user changes, so that a read that ends late can't overwrite a
      // newer result.
      return () => {
        isFocused = false;
      };
    }, [userId]),
  );
  return found !== null && found === userId ? <SavedTradeRecovery /> : null;
}

export function SavedTradeRecovery() {
  const { userId, pending, submitting, error, recover } = useAggTrading();
  const owner = useLatest<string | null>(userId);
  const shown = useRef(false);
  useFocusEffect(
    useCallback(() => {
      shown.current = true;
      return () => {
        shown.current = false;
      };
    }, []),
  );
  if (!pending) return null;

  async function check(): Promise<void> {
    const trade = await recover();
    // Recovering takes time. Without these checks a late answer would push a screen onto one the
    // user has since opened, or show the order to another user.
    if (!trade || !shown.current || owner.current !== userId) return;
    router.push({
      pathname: '/trade/routing',
      params: { provider: 'agg', orderId: trade.orderId },
    });
  }

  return (
    <View style={styles.panel}>
      <PillButton
        dark
        label={submitting ? 'Checking previous trade…' : 'Check previous trade'}
        disabled={submitting}
        onPress={() => void check()}
        style={styles.button}
      />
      <AlertText text={error} style={styles.error} />
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    ...CARD_SURFACE,
    gap: 8,
    padding: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  button: { alignSelf: 'flex-start' },
  error: { ...textStyles.caption, color: colors.red500 },
});
