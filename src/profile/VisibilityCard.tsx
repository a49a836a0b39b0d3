/*
 * Shows the public-profile switch and, for members, a button to leave the leaderboard. Both
 * actions run through the same useSaving and share one failure message. The switch shows the
 * wanted state at once, then settles on the server's answer, or falls back to the isPublic prop
 * when the request fails. Successful changes are passed on through changeOwnProfile.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { changeOwnProfile } from '../people/ownAccount';
import { leaveLeaderboard, setProfileVisibility } from '../server/endpoints/accounts';
import { AlertText } from '../ui/AlertText';
import { PillButton } from '../ui/PillButton';
import { Switch } from '../ui/Switch';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { useSaving } from '../ui/useSaving';

/**
 * Shared by the drawn text and the switch, so the two can't drift apart.
 */
const LABEL = 'Public profile';

type Props = { userId: string; isPublic: boolean; isOnLeaderboard: boolean };

/** Whether others can find the viewer, and see what they write and trade. */
export function VisibilityCard({ userId, isPublic, isOnLeaderboard }: Props) {
  // Null means no choice is pending here and isPublic decides. False can't play that part, because
  // it is a real choice.
  const [wanted, setWanted] = useState<boolean | null>(null);
  const [failed, setFailed] = useState(false);
  const { saving, save } = useSaving();
  // With ?? a wanted false wins over a public profile; || would turn the switch back on.
  const shown = wanted ?? isPublic;

  const change = async (next: boolean) => {
    setWanted(next);
    setFailed(false);
    try {
      // The server's answer has the last word: asking for true and getting false moves the switch
      // back. Only when the answer leaves the field undefined does the requested value stand.
      const { publicVisibility = next } = await setProfileVisibility(userId, next);
      setWanted(publicVisibility);
      changeOwnProfile({ publicVisibility });
    } catch {
      // Gives the switch back to the isPublic prop, which the failed request left unchanged.
      setWanted(null);
      setFailed(true);
    }
  };

  // Shows nothing in advance, unlike the switch: the row stays until isOnLeaderboard turns false.
  // Its button is also busy while a visibility change is being saved, as both share one saving
  // flag.
  const leave = async () => {
    setFailed(false);
    try {
      await leaveLeaderboard();
      changeOwnProfile({ leaderboardMember: false });
    } catch {
      setFailed(true);
    }
  };

  return (
    <View style={styles.card}>
      <View style={styles.row}>
        <Text {...unspoken} style={styles.label}>
          {LABEL}
        </Text>
        <Switch label={LABEL} value={shown} onChange={(next) => void save(() => change(next))} />
      </View>
      <Text style={styles.text}>
        {shown
          ? 'Anyone on Murn can find you, follow you, and see your profile, posts, comments, trades and leaderboard rank.'
          : 'Only you see your posts and each of your trades. People can’t find or follow you, and you can’t comment. Your guilds still show your name, profit and win rate to everyone.'}
      </Text>
      {isOnLeaderboard ? (
        <View style={styles.row}>
          <Text style={[styles.text, styles.fill]}>
            You’re on the leaderboard, where everyone sees your name, profit, win rate and number of
            trades.
          </Text>
          <PillButton
            label="Leave"
            spoken="Leave the leaderboard"
            busy={saving}
            onPress={() => void save(leave)}
          />
        </View>
      ) : null}
      <AlertText text={failed && 'That wasn’t saved. Try again.'} style={styles.failure} />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { ...CARD_SURFACE, padding: 16, gap: 6, borderRadius: 24, backgroundColor: colors.white },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { flex: 1, ...textStyles.subheading, color: colors.textHigh },
  text: { ...textStyles.caption, color: colors.textMid },
  fill: { flex: 1 },
  failure: { ...textStyles.caption, color: colors.red600 },
});
