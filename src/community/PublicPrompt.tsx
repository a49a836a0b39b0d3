/*
 * Draws the offer to make a private profile public entirely from the community store. `prompt`
 * decides whether the card shows and whether it is saving, and `promptError` gives the text of a
 * failure. Both buttons only call `answerPublic`, so progress and errors come back through the
 * store and the card holds no state.
 */
import { StyleSheet, Text, View } from 'react-native';
import { PillButton } from '../ui/PillButton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { ActionError } from './ActionError';
import type { Community } from './createCommunity';
import { useCommunityState } from './useCommunityState';

/** Offers somebody with a private profile to be seen. */
export function PublicPrompt({ community }: { community: Community }) {
  // Both values are read before the early return, since hooks must run in the same order on each
  // render.
  const prompt = useCommunityState(community, 'prompt');
  const error = useCommunityState(community, 'promptError');
  // Only 'hidden' draws nothing: any further state added to the store would show the card.
  if (prompt === 'hidden') return null;
  // The state doesn't say which answer is being saved, so the right button reads "Saving…" for
  // either.
  const isSaving = prompt === 'saving';
  return (
    <View style={styles.card}>
      <Text accessibilityRole="header" style={styles.title}>
        Show your trades on Community?
      </Text>
      <Text style={styles.text}>
        Anyone on Murn can then find you, follow you, and see your profile, posts, comments, trades
        and leaderboard rank. You can change this anytime in Settings.
      </Text>
      <ActionError text={error} />
      <View style={styles.buttons}>
        <PillButton
          label="Keep private"
          disabled={isSaving}
          onPress={() => void community.answerPublic(false)}
          style={styles.button}
        />
        <PillButton
          label={isSaving ? 'Saving…' : 'Show my trades'}
          dark
          busy={isSaving}
          onPress={() => void community.answerPublic(true)}
          style={styles.button}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    padding: 16,
    borderRadius: 20,
    gap: 8,
    backgroundColor: colors.white,
  },
  title: { ...textStyles.subheading, color: colors.textHigh },
  text: { ...textStyles.caption, color: colors.textMid },
  buttons: { marginTop: 4, flexDirection: 'row', gap: 8 },
  button: { flex: 1, height: 40, borderRadius: 20 },
});
