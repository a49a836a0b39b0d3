/*
 * Leads the viewer through deleting the account, driven by the check from useAccountDeletion.
 * Without a check it shows a skeleton while busy; a check that forbids deletion lists what to
 * settle, as links; one that allows it asks for a typed word before the delete button works. The
 * note is shared by all these states. The bottom button deletes when the check allows it and
 * otherwise runs the check again.
 */
import { type Href, router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { recordedAtomicUsd } from '../money/atomic';
import { displayPrice } from '../money/format';
import { Callout } from '../ui/Callout';
import { Cta } from '../ui/Cta';
import { openTab } from '../ui/openTab';
import { Sheet } from '../ui/Sheet';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { TextField } from '../ui/TextField';
import { colors, textStyles } from '../ui/theme';
import type { AccountDeletionCheck } from './accountDeletion';
import { type LinkRow, LinkRows } from './LinkRows';
import { useAccountDeletion } from './useAccountDeletion';

/**
 * Both the word the label asks for and the one compared against. It has to stay in upper case,
 * because the typed text is upper-cased before the comparison.
 */
const CONFIRMATION = 'DELETE';

/**
 * Exactly 1 takes the singular: 1 gives "1 position", 3 gives "3 positions".
 */
const counted = (count: number, one: string, more: string) =>
  `${count} ${count === 1 ? one : more}`;

/** What has to be settled first, each with the way to where that is done. */
function obstaclesOf(
  check: AccountDeletionCheck,
  go: (href: Href, open?: (href: Href) => void) => () => void,
): LinkRow[] {
  const { cashAtomic, forfeitAtomic, openPositions, openOperations, ownedGuilds } = check;
  // BigInt compares the amounts without losing digits, and throws on text that isn't a whole
  // number. Cash up to the forfeit amount is no obstacle: with a forfeit of 10000, cash of 10000
  // adds no row and 10001 does.
  const hasCash = BigInt(cashAtomic) > BigInt(forfeitAtomic);
  // Each spread adds one row or none, so the order is fixed: cash, positions, open operations,
  // then a row for each owned guild.
  return [
    ...(hasCash
      ? [
          {
            label: 'Withdraw your balance',
            text: `You have ${displayPrice(recordedAtomicUsd(cashAtomic) ?? 0)}.`,
            onPress: go('/withdraw'),
          },
        ]
      : []),
    ...(openPositions > 0
      ? [
          {
            label: 'Close your positions',
            text: `You hold ${counted(openPositions, 'position', 'positions')}.`,
            onPress: go({ pathname: '/insights', params: { section: 'positions' } }, openTab),
          },
        ]
      : []),
    ...(openOperations > 0
      ? [
          {
            label: 'Wait for your money on its way',
            text: `${counted(openOperations, 'order or transfer is', 'orders or transfers are')} still open.`,
            onPress: go('/wallet-history'),
          },
        ]
      : []),
    ...ownedGuilds.map(({ id, name }) => ({
      label: `Hand over ${name}`,
      text: 'You own this guild.',
      onPress: go(`/guilds/${encodeURIComponent(id)}`),
    })),
  ];
}

type Props = { userId: string; onClose: () => void; onKept: (text: string) => void };

export function DeleteAccountSheet({ userId, onClose, onKept }: Props) {
  const { check, note, busy, remove, retry } = useAccountDeletion(userId, onKept);
  const [typed, setTyped] = useState('');
  // Spaces around the word and its case don't matter, so " delete " counts too. This only enables
  // the button; the hook isn't told what was typed.
  const isConfirmed = typed.trim().toUpperCase() === CONFIRMATION;
  // Counts as 0 while there is no amount to read. The warning starts at one cent, so 0.004 is not
  // mentioned and 0.01 is.
  const forfeited = recordedAtomicUsd(check?.forfeitAtomic) ?? 0;
  // Builds the press handler for an obstacle row. The sheet closes before the navigation, so it
  // isn't left open over the page reached. Routes are pushed unless the row passes another opener,
  // as the positions row does with openTab.
  const go =
    (href: Href, open: (href: Href) => void = router.push) =>
    () => {
      onClose();
      open(href);
    };
  return (
    <Sheet title="Delete your account?" onClose={onClose} avoidKeyboard bodyStyle={styles.body}>
      {check?.canDelete ? (
        <>
          <Text style={styles.text}>
            Your profile, posts, followers and history will be gone for good. This can’t be undone.
          </Text>
          {forfeited >= 0.01 ? (
            <Callout
              tone="warning"
              text={`You give up ${displayPrice(forfeited)} that is left in your balance and rewards.`}
            />
          ) : null}
          <TextField
            label={`Type ${CONFIRMATION} to confirm`}
            value={typed}
            onChangeText={setTyped}
            editable={!busy}
            autoCapitalize="characters"
            autoCorrect={false}
            autoComplete="off"
          />
        </>
      ) : check ? (
        <>
          <Text style={styles.text}>Settle these first, so nothing gets lost.</Text>
          <View style={styles.rows}>
            <LinkRows rows={obstaclesOf(check, go)} />
          </View>
        </>
      ) : busy ? (
        <SkeletonGroup label="Checking your account" fill={false}>
          <Bone width={300} height={88} />
        </SkeletonGroup>
      ) : null}
      {note ? <Callout tone="problem" text={note} /> : null}
      {check?.canDelete ? (
        <Cta
          label={busy ? 'Deleting…' : 'Delete account'}
          loading={busy}
          disabled={!isConfirmed}
          onPress={() => void remove()}
          style={isConfirmed && styles.danger}
        />
      ) : (
        <Cta label="Check again" loading={busy} disabled={busy} onPress={retry} />
      )}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 16 },
  text: { ...textStyles.body, maxWidth: 320, textAlign: 'center', color: colors.textMid },
  rows: { alignSelf: 'stretch' },
  danger: { backgroundColor: colors.red600 },
});
