/*
 * Draws the screen that lists the accounts the viewer has blocked and lets them undo a block. The
 * ids come from the moderation controller's state, while each row looks up the person's present
 * name and picture by itself, keyed by user id. Reading the list on focus, pulling it and pressing
 * Retry all end in the controller's refresh. Unblocking goes through a confirmation dialog, and
 * its conditions are checked both before the dialog opens and when its button is pressed.
 */
import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { own } from '../lib/record';
import { showDialog } from '../platform/dialogs';
import { getPublicProfileById } from '../server/endpoints/accounts';
import { AlertText } from '../ui/AlertText';
import { goBackOr } from '../ui/goBack';
import { HomeRefreshScrollView } from '../ui/HomeRefreshScrollView';
import { Notice } from '../ui/Notice';
import { PillButton } from '../ui/PillButton';
import { PinnedPageHeader } from '../ui/PinnedPageHeader';
import { usePageWidth } from '../ui/pageWidth';
import { createReading } from '../ui/reading';
import { ScrollingPageHeader } from '../ui/ScrollingPageHeader';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { UserAvatar } from '../ui/UserAvatar';
import { homeRefreshRestingOffset } from '../ui/useHeaderRefresh';
import { useLatest } from '../ui/useLatest';
import { useReading } from '../ui/useReading';
import type { ModerationController } from './controller';
import { useModeration } from './useModeration';

/** A name that was found stays; one that wasn't is looked for again. */
const blockedPerson = createReading(
  'blocked person',
  (userId: string) => getPublicProfileById(userId),
  {
    freshMs: Number.POSITIVE_INFINITY,
    steady: true,
  },
);

/**
 * Gives the first name with more in it than white space, or undefined if there is none: from null,
 * '  ' and 'ann' it picks 'ann'.
 */
const firstName = (...names: (string | null | undefined)[]) => names.find((name) => name?.trim());

const back = () => goBackOr('/profile');

/** Reads the list whenever the screen is looked at, and when it is pulled. */
function useBlockList(controller: ModerationController | null) {
  const isFocused = useIsFocused();
  const [refreshing, setRefreshing] = useState(false);
  useEffect(() => {
    // The controller may still be null here; as a dependency of the effect, it brings the first
    // read when it arrives.
    if (isFocused) void controller?.refresh();
    // Runs when the screen loses focus or the controller changes, so that the pull indicator of an
    // earlier read is not still turning on return.
    return () => setRefreshing(false);
  }, [controller, isFocused]);
  const refresh = async () => {
    // Asks the controller for busy at the moment of the pull, as the last render may be behind.
    // Its refresh does nothing while busy, so there would be nothing to show an indicator for.
    if (!controller || refreshing || controller.getState().busy) return;
    setRefreshing(true);
    // A failed load is caught in the controller and shown through its error, so the indicator is
    // put away after a failure too.
    await controller.refresh();
    setRefreshing(false);
  };
  return { isFocused, refreshing, refresh };
}

export function BlockedAccounts() {
  const width = usePageWidth();
  const { top, bottom } = useSafeAreaInsets();
  const { controller, state } = useModeration();
  const { viewerId, blocked, names, loading, busy, error } = state;
  const { isFocused, refreshing, refresh } = useBlockList(controller);
  // The dialog's button runs long after the render that made it, so it needs the present
  // controller and focus, not the captured ones.
  const latest = useLatest({ controller, isFocused });
  const restingOffset = homeRefreshRestingOffset(top);
  const [scrollY] = useState(() => new Animated.Value(restingOffset));

  const confirmUnblock = (userId: string) => {
    const isWanted = () => {
      const now = latest.current;
      const { busy: isBusy, blocked: ids } = now.controller?.getState() ?? state;
      // The question belongs to the controller it was asked under. Once another person has signed
      // in, or the id has left the list, the answer no longer counts.
      return now.isFocused && now.controller === controller && !isBusy && ids.includes(userId);
    };
    if (!isWanted()) return;
    showDialog({
      title: 'Unblock account?',
      message: 'Their social content may appear again. Following connections will stay removed.',
      buttons: [
        { text: 'Cancel', style: 'cancel' },
        {
          text: 'Unblock',
          // Asked again, as the dialog may stand open for a while: if a refresh has meanwhile
          // dropped the id from the list, no request is sent.
          onPress: () => {
            if (isWanted()) void controller?.unblock(userId);
          },
        },
      ],
    });
  };

  const header = { title: 'Blocked accounts', onBack: back, scrollY, restingOffset };
  // An empty list proves nothing during a load or after a failure, so both notices wait for this.
  const isSettled = !loading && !error;
  // The parts below have separate conditions: rows already known stay in view under a loading line
  // or an error.
  return (
    <View style={styles.page}>
      <HomeRefreshScrollView
        width={width}
        refreshOffset={top}
        refreshing={refreshing}
        onRefresh={refresh}
        paddingBottom={bottom + 24}
        scrollY={scrollY}
        statusBarBlur={false}
      >
        <ScrollingPageHeader {...header} />
        <View style={styles.content}>
          <Text style={styles.about}>
            Blocking removes following connections and hides social content in both directions.
            Unblocking does not follow the account again.
          </Text>
          {loading && !refreshing ? (
            <Text style={styles.about}>Loading blocked accounts…</Text>
          ) : null}
          {error ? (
            <View style={styles.failure}>
              <AlertText text={error} style={styles.error} />
              <PillButton label="Retry" dark disabled={busy || loading} onPress={refresh} />
            </View>
          ) : null}
          {isSettled && viewerId === null ? (
            <Notice title="Sign in to manage blocked accounts." />
          ) : null}
          {isSettled && viewerId !== null && blocked.length === 0 ? (
            <Notice title="No blocked accounts" />
          ) : null}
          {blocked.map((userId) => (
            <BlockedRow
              key={userId}
              userId={userId}
              knownAs={own(names, userId)}
              busy={busy}
              onUnblock={confirmUnblock}
            />
          ))}
        </View>
      </HomeRefreshScrollView>
      <PinnedPageHeader {...header} />
    </View>
  );
}

type RowProps = {
  userId: string;
  /** What the account was called when it was blocked here. */
  knownAs: string | undefined;
  /**
   * One flag for the whole controller, so a request for one account disables the button in every
   * row.
   */
  busy: boolean;
  onUnblock: (userId: string) => void;
};

function BlockedRow({ userId, knownAs, busy, onUnblock }: RowProps) {
  const { value: person } = useReading(blockedPerson, userId);
  // What the lookup finds goes before the name kept from the block. With neither, the row shows
  // the last eight characters of the id: 'user-12345678' becomes 'Account …12345678'.
  const name = firstName(person?.handle ?? person?.displayName, knownAs);
  return (
    <View style={styles.row}>
      <UserAvatar uri={person?.avatarUrl} seed={userId} />
      <Text numberOfLines={1} style={styles.name}>
        {name ?? `Account …${userId.slice(-8)}`}
      </Text>
      <PillButton
        label={busy ? 'Please wait…' : 'Unblock'}
        spoken={`Unblock ${name ?? 'this account'}`}
        disabled={busy}
        onPress={() => onUnblock(userId)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { paddingHorizontal: 16, paddingTop: 8, gap: 12 },
  about: { ...textStyles.bodySmall, color: colors.slate600 },
  failure: { alignItems: 'flex-start', gap: 12 },
  error: { ...textStyles.bodySmallStrong, color: colors.redText },
  row: {
    minHeight: 64,
    padding: 12,
    borderRadius: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    backgroundColor: colors.white,
    ...CARD_SURFACE,
  },
  name: { flex: 1, ...textStyles.bodyStrong, color: colors.textHigh },
});
