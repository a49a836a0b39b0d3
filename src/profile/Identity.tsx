/*
 * Shows the viewer's avatar, name, rank, handle and bio above an edit button. It holds no state:
 * the parent owns the editor that onEdit opens and passes in the text about unsaved changes.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { OwnAccount } from '../people/ownAccount';
import { RankChip } from '../people/RankChip';
import { ErrorText } from '../ui/ErrorText';
import { FitText } from '../ui/FitText';
import { murnAssets } from '../ui/murnAssets';
import { PillButton } from '../ui/PillButton';
import { colors, textStyles } from '../ui/theme';
import { UserAvatar } from '../ui/UserAvatar';

type Props = {
  account: OwnAccount;
  /**
   * Missing or empty leaves the chip out.
   */
  rank?: string;
  /** Why the last changes are not here. */
  unsaved: string | null;
  onEdit: () => void;
};

export function Identity({ account: { userId, profile }, rank, unsaved, onEdit }: Props) {
  const { handle, displayName, avatarUrl, bio } = profile;
  return (
    <View style={styles.identity}>
      <UserAvatar size={96} uri={avatarUrl} seed={userId} />
      <View style={styles.names}>
        <View style={styles.line}>
          <FitText accessibilityRole="header" minimumFontScale={0.65} style={styles.name}>
            {displayName || handle || 'Trader'}
          </FitText>
          {rank ? <RankChip label={rank} /> : null}
        </View>
        {handle ? <Text style={styles.handle}>@{handle}</Text> : null}
        {bio ? <Text style={styles.bio}>{bio}</Text> : null}
      </View>
      <PillButton label="Edit profile" icon={murnAssets.prEdit} onPress={onEdit} />
      <ErrorText text={unsaved} style={styles.unsaved} />
    </View>
  );
}

/**
 * In the name's row, flexShrink makes a long name give way, so the rank chip keeps its place
 * within the full width.
 */
const styles = StyleSheet.create({
  identity: { alignItems: 'center', gap: 12, paddingTop: 24 },
  names: { alignSelf: 'stretch', alignItems: 'center', gap: 2 },
  line: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 10 },
  name: { flexShrink: 1, ...textStyles.display, color: colors.textHigh },
  handle: { ...textStyles.subheading, color: colors.slate600 },
  unsaved: { textAlign: 'center' },
  bio: {
    maxWidth: 320,
    marginTop: 6,
    ...textStyles.body,
    textAlign: 'center',
    color: colors.slate600,
  },
});
