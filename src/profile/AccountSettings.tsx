/*
 * Draws the settings page: visibility and wallets from the account reading, fixed legal links, and
 * the rows for signing out and deleting. The legal and account rows sit outside the ReadingView,
 * so they stay usable while the account is loading or has failed. Signing out passes through a
 * confirmation dialog and then useSaving, whose flag marks the row busy. Deletion opens a sheet
 * beside the scroll view, and that sheet hands back the text shown under the rows.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useOwnAccount } from '../people/ownAccount';
import { showDialog } from '../platform/dialogs';
import { openLegalLink } from '../platform/legalPages';
import { ErrorText } from '../ui/ErrorText';
import { goBackOr } from '../ui/goBack';
import { Labelled } from '../ui/Labelled';
import { PageHeader } from '../ui/PageHeader';
import { ReadingView } from '../ui/ReadingView';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { colors } from '../ui/theme';
import { useSaving } from '../ui/useSaving';
import { DeleteAccountSheet } from './DeleteAccountSheet';
import { LinkRows } from './LinkRows';
import { useSignOut } from './useSignOut';
import { VisibilityCard } from './VisibilityCard';
import { WalletAddresses } from './WalletAddresses';

/**
 * Needs no state, so it is built once and LinkRows gets the same array on each render.
 */
const LEGAL = [
  { label: 'Terms of service', onPress: () => openLegalLink('terms') },
  { label: 'Privacy policy', onPress: () => openLegalLink('privacy') },
];

function useConfirmedSignOut() {
  const signOut = useSignOut();
  const { saving: isLeaving, save } = useSaving();
  // Ends with nothing when signOut gives a truthy result. Otherwise it hands save a function that
  // opens the dialog, instead of opening it here.
  const leave = async () => {
    if (await signOut()) return;
    return () =>
      showDialog({
        title: 'You’re still signed in',
        message: 'Check your connection and try again.',
      });
  };
  // Signs nobody out by itself: only the second button runs leave, and it does so through save, so
  // that isLeaving covers the whole wait.
  const ask = () =>
    showDialog({
      title: 'Sign out?',
      message: 'Your money and positions stay on your account.',
      buttons: [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Sign out', onPress: () => void save(leave) },
      ],
    });
  return { isLeaving, ask };
}

export function AccountSettings() {
  const { bottom } = useSafeAreaInsets();
  const account = useOwnAccount();
  const signOut = useConfirmedSignOut();
  // The sheet also needs account.value for its user id, so this flag alone doesn't draw it. The
  // delete row is left out under the same condition.
  const [isDeleting, setDeleting] = useState(false);
  // Lives here and not in the sheet, so the text can still be read after the sheet has closed.
  const [kept, setKept] = useState<string | null>(null);
  // Clears the text of an earlier attempt first, so it doesn't stand under the rows as if it
  // belonged to the new one.
  const askDeletion = () => {
    setKept(null);
    setDeleting(true);
  };
  return (
    <View style={styles.page}>
      <PageHeader title="Account settings" onBack={() => goBackOr('/profile')} />
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottom + 32 }]}>
        <ReadingView
          reading={account}
          skeleton={<SettingsSkeleton />}
          failure="Your settings couldn’t be loaded."
        >
          {({ userId, wallets, profile }) => (
            <View style={styles.sections}>
              <VisibilityCard
                userId={userId}
                isPublic={profile.publicVisibility ?? false}
                isOnLeaderboard={profile.leaderboardMember ?? false}
              />
              {wallets?.evm || wallets?.solana ? (
                <Labelled label="Wallets">
                  <WalletAddresses wallets={wallets} />
                </Labelled>
              ) : null}
            </View>
          )}
        </ReadingView>
        <Labelled label="Legal">
          <LinkRows rows={LEGAL} />
        </Labelled>
        <Labelled label="Account">
          <LinkRows
            rows={[
              {
                label: signOut.isLeaving ? 'Signing out…' : 'Sign out',
                busy: signOut.isLeaving,
                onPress: signOut.ask,
              },
              ...(account.value
                ? [{ label: 'Delete account', danger: true, onPress: askDeletion }]
                : []),
            ]}
          />
          <ErrorText text={kept} />
        </Labelled>
      </ScrollView>
      {isDeleting && account.value ? (
        <DeleteAccountSheet
          userId={account.value.userId}
          onClose={() => setDeleting(false)}
          onKept={setKept}
        />
      ) : null}
    </View>
  );
}

/**
 * Used above its own line, which works because the component reads it while rendering, after the
 * module has been evaluated.
 */
const SettingsSkeleton = () => (
  <SkeletonGroup label="Loading your settings" fill={false}>
    <Bone width="100%" height={116} radius={24} />
  </SkeletonGroup>
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { paddingHorizontal: 16, paddingTop: 12, gap: 28 },
  sections: { gap: 28 },
});
