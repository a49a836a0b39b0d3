/*
 * Offers a viewer who has a handle and a private profile to become public, until they answer. The
 * outer component decides whether the offer is due, from the account, the remembered answer and a
 * flag in the community store. `Offer` then carries the answer out in order: the server where
 * needed, the remembered answer, the flag that hides the card, and last the readings to load anew.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ownAccount, useOwnAccount } from '../people/ownAccount';
import { setProfileVisibility } from '../server/endpoints/accounts';
import { ErrorText } from '../ui/ErrorText';
import { PillButton } from '../ui/PillButton';
import { createReading } from '../ui/reading';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { useReading } from '../ui/useReading';
import { useSaving } from '../ui/useSaving';
import type { Community } from './communityState';
import { publicPromptAnswered, savePublicPromptAnswer } from './publicPrompt';
import { publicFeed, storyRow, suggestions } from './readings';
import { useCommunityState } from './useCommunityState';

const offerAnswered = createReading('public prompt answered', publicPromptAnswered);

/** Offers somebody with a private profile, once, to be seen. */
export function PublicPromptCard({ community }: { community: Community }) {
  const account = useOwnAccount().value;
  const { publicVisibility, handle } = account?.profile ?? {};
  // Null while the account is loading, without a handle, or when visibility is anything but false,
  // so an unknown visibility doesn't count as private.
  const userId = account && publicVisibility === false && handle ? account.userId : null;
  // Unknown counts as answered, so the card doesn't flash up before the remembered answer is read.
  const isAnswered = useReading(offerAnswered, userId).value ?? true;
  // Hides the card at once after an answer, as nothing here expires `offerAnswered`, which may
  // still say false.
  const isAnsweredNow = useCommunityState(community, 'isOfferAnswered');
  if (userId === null || isAnswered || isAnsweredNow) return null;
  return <Offer userId={userId} onAnswered={() => community.set({ isOfferAnswered: true })} />;
}

function Offer({ userId, onAnswered }: { userId: string; onAnswered: () => void }) {
  const { saving, save } = useSaving();
  // The change that failed last. It words the error and also makes a later "Keep private" go to
  // the server.
  const [failed, setFailed] = useState<'public' | 'private' | null>(null);

  async function answer(isPublic: boolean): Promise<void> {
    // Changes the next render only: `failed` below is still what this press was drawn with. A
    // first "Keep private" finds null and skips the server, but after a failed 'public' it sends
    // false.
    setFailed(null);
    // The server may have made it public, and only its word of that been lost.
    if (isPublic || failed) {
      try {
        await setProfileVisibility(userId, isPublic);
      } catch {
        setFailed(isPublic ? 'public' : 'private');
        // Leaves the card up with nothing remembered, so that the viewer can answer again.
        return;
      }
      // The account at hand still has the visibility from before the change.
      void ownAccount.expire();
    }
    // Not awaited, so the card goes away without waiting for the answer to be stored.
    void savePublicPromptAnswer(userId);
    onAnswered();
    // A private answer leaves these three as they are.
    if (isPublic) for (const reading of [publicFeed, suggestions, storyRow]) void reading.expire();
  }

  return (
    <View style={styles.card}>
      <Text accessibilityRole="header" style={styles.title}>
        Show your trades on Community?
      </Text>
      <Text style={styles.text}>
        Anyone on Murn can then find you, follow you, and see your profile, posts, comments, trades
        and leaderboard rank. You can change this anytime in Settings.
      </Text>
      <ErrorText text={failed && `Could not make your profile ${failed}. Try again.`} />
      <View style={styles.buttons}>
        <PillButton
          label="Keep private"
          disabled={saving}
          onPress={() => void save(() => answer(false))}
          style={styles.button}
        />
        <PillButton
          label={saving ? 'Saving…' : 'Show my trades'}
          dark
          busy={saving}
          onPress={() => void save(() => answer(true))}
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
  button: { flex: 1, minHeight: 40, borderRadius: 20 },
});
