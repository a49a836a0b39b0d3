/*
 * Shows the referral code with buttons to share, copy and change it. The reading passed in decides
 * the look: a code with its buttons, an ellipsis while there is neither code nor error, or
 * Unavailable with a retry. Changing happens in ReferralCodeSheet, which sends text back when a
 * change fails after it has closed.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { useReferralCode } from '../people/ownAccount';
import { copyReferralCode, shareReferralCode } from '../people/referrals';
import { showDialog } from '../platform/dialogs';
import { ErrorText } from '../ui/ErrorText';
import { FitText } from '../ui/FitText';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { PillButton } from '../ui/PillButton';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { colors, textStyles } from '../ui/theme';
import { CopyButton } from './CopyButton';
import { ReferralCodeSheet } from './ReferralCodeSheet';

/**
 * A rejected share ends in a dialog here, so the button can call this without handling the
 * promise.
 */
const share = (code: string) =>
  shareReferralCode(code).catch(() =>
    showDialog({ title: 'Could not share', message: 'Try again.' }),
  );

type Props = { userId: string; referral: ReturnType<typeof useReferralCode> };

/** The viewer's referral code, and what can be done with it. */
export function InviteCard({ userId, referral: { value, error, again } }: Props) {
  // The sheet needs a code as well, so it goes away if the code does, even while this is true.
  const [changing, setChanging] = useState(false);
  // Kept in the card because the sheet may already be gone when its failure arrives.
  const [unsaved, setUnsaved] = useState<string | null>(null);
  // The error is consulted only without a code, so a code stays on show even if an error is set
  // beside it.
  const code = value?.code;
  return (
    <View style={styles.card}>
      <Image source={murnAssets.prInviteBalloon} contentFit="contain" style={styles.art} />
      <View style={styles.texts}>
        <Text style={styles.label}>Your referral code</Text>
        <FitText testID="referral-code" selectable style={styles.code}>
          {code ?? (error === undefined ? '…' : 'Unavailable')}
        </FitText>
      </View>
      {code ? (
        <View style={styles.actions}>
          <PillButton
            label="Share"
            icon={murnAssets.mIconShareTop}
            dark
            onPress={() => share(code)}
            spoken="Share your code"
          />
          <CopyButton
            copy={() => copyReferralCode(code)}
            spoken="Copy your code"
            icon={murnAssets.prCopy}
            style={styles.plain}
          />
          <PillButton
            label="Change"
            icon={murnAssets.prEdit}
            onPress={() => {
              // Drops the last failure, so it isn't taken for the result of the new attempt.
              setUnsaved(null);
              setChanging(true);
            }}
            style={styles.plain}
            spoken="Change your code"
          />
        </View>
      ) : (
        <View style={styles.actions}>
          {error === undefined ? null : <PillButton label="Try again" dark onPress={again} />}
        </View>
      )}
      <ErrorText text={unsaved} />
      {changing && code ? (
        <ReferralCodeSheet
          userId={userId}
          code={code}
          onClose={() => setChanging(false)}
          onUnsaved={setUnsaved}
        />
      ) : null}
    </View>
  );
}

export const InviteCardSkeleton = () => (
  <SkeletonGroup fill={false}>
    <Bone width="100%" height={CARD_HEIGHT} radius={28} />
  </SkeletonGroup>
);

/**
 * The card has no fixed height, so this must follow its layout by hand. Padding of 32, a gap of 14
 * and a button row of 32 leave 54 for the two text lines.
 */
const CARD_HEIGHT = 132;

/**
 * The art reaches 94 in from the right edge, 84 wide plus 10. The texts stop 104 short of it, 88
 * of margin plus 16 of padding, so they don't run under the picture.
 */
const styles = StyleSheet.create({
  card: { padding: 16, gap: 14, borderRadius: 28, backgroundColor: colors.embedBlueBg },
  art: {
    position: 'absolute',
    right: 10,
    top: 6,
    width: 84,
    height: 84,
    transform: [{ rotate: '8deg' }],
  },
  texts: { marginRight: 88, gap: 2 },
  label: { ...textStyles.caption, color: colors.embedBlueMeta },
  code: { ...textStyles.display, color: colors.embedBlueTitle },
  actions: { minHeight: 32, flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  plain: { backgroundColor: colors.alphaWhite70 },
});
