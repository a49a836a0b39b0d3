/*
 * Shows the leaderboard: a switch for the time window, the viewer's own standing, and the ranked
 * traders. The chosen window lives in the community state, while the board comes in as a prop, so
 * the switch only sets the state and the caller has to pass the matching reading. After a
 * successful join the leaderboard reading is expired, and the viewer's place comes from the new
 * board, not from the answer to the join.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { figureLine } from '../lib/figureLine';
import { personTarget } from '../people/moderationSlot';
import { useOwnAccount, useViewerId } from '../people/ownAccount';
import { nameOf } from '../people/personName';
import { LeaderCard } from '../people/ranking/LeaderCard';
import { rewardTierBadge } from '../people/rewardTier';
import { ApiError } from '../server/apiError';
import { joinLeaderboard } from '../server/endpoints/accounts';
import type { LeaderboardEntry } from '../server/records/people';
import { ErrorText } from '../ui/ErrorText';
import { Notice } from '../ui/Notice';
import { ReadingView } from '../ui/ReadingView';
import { SegmentedPill } from '../ui/SegmentedPill';
import { colors, textStyles } from '../ui/theme';
import type { ShownReading } from '../ui/useReading';
import { useSaving } from '../ui/useSaving';
import { BOARD_WINDOWS, type BoardWindow, type Community } from './communityState';
import { LeaderSkeleton } from './Loading';
import { type Board, boardPnl, boardStats, hasActivity, viewerEntry } from './ranking';
import { couldNotLoad, leaderboard } from './readings';
import { useCommunityState } from './useCommunityState';
import { YouCard } from './YouCard';

/**
 * The switch shows the windows in the order of the keys in BOARD_WINDOWS. The cast is needed
 * because Object.keys is typed as plain strings.
 */
const WINDOWS = Object.keys(BOARD_WINDOWS) as BoardWindow[];
/**
 * Used both right after joining and once the board confirms it, so the title stays the same when
 * one notice replaces the other.
 */
const ON_BOARD = "You're on the leaderboard";

type Props = { community: Community; board: ShownReading<Board> };

/** Traders by realized profit. */
export function UserBoard({ community, board }: Props) {
  const window = useCommunityState(community, 'boardWindow');
  return (
    <>
      <SegmentedPill
        fill
        items={WINDOWS}
        value={window}
        onChange={(boardWindow) => community.set({ boardWindow })}
      />
      {board.value ? (
        <Standing
          board={board.value}
          window={window}
          onShare={() => community.set({ sharing: 'rank' })}
        />
      ) : null}
      <ReadingView
        reading={board}
        skeleton={<LeaderSkeleton label="Loading rankings" count={6} />}
        failure={couldNotLoad('rankings')}
        retry="Retry"
        empty={{
          title: 'No rankings yet',
          text: 'Traders who join show up here, ranked by realized profit.',
          // Looks at the entries alone, so the viewer's standing above can show even when the list
          // is empty.
          when: ({ entries }) => entries.length === 0,
        }}
      >
        {({ entries }) => <Rankings entries={entries} />}
      </ReadingView>
    </>
  );
}

type StandingProps = { board: Board; window: BoardWindow; onShare: () => void };

/**
 * The cases are tried in order: a ranked entry, joined but without a rank, not known whether
 * joined, not joined. An entry counts as ranked unless `ranked` is exactly false.
 */
function Standing({ board, window, onShare }: StandingProps) {
  const own = viewerEntry(board, useViewerId());
  if (own && own.ranked !== false) {
    return (
      <YouCard
        rank={own.rank}
        name="You"
        sub={boardStats(own) || 'No trades yet'}
        amount={boardPnl(own.totalPnlUsd)}
        avatarUri={own.profile?.avatarUrl}
        onShare={onShare}
      />
    );
  }
  // Lowercased to stand inside a sentence: "All time" at rank 12 reads "You'd rank #12 all time."
  const inWindow = window.toLowerCase();
  if (board.viewerJoined === true) {
    // "All time" adds nothing here, which leaves "Make a trade to get ranked."
    const when = window === 'All time' ? '' : ` ${inWindow}`;
    return <Notice title={ON_BOARD} text={`Make a trade${when} to get ranked.`} />;
  }
  // The board doesn't say whether the viewer has joined, so neither the notice nor the offer would
  // be sure to fit.
  if (board.viewerJoined === undefined) return null;
  // An unranked entry still serves as a preview of the viewer's place, but only if it has
  // activity.
  return <JoinCard preview={own && hasActivity(own) ? own : undefined} inWindow={inWindow} />;
}

/**
 * Refusals that trying again won't solve, by the server's error code.
 */
const REFUSALS = new Map([
  ['HANDLE_REQUIRED', 'Choose a username in Settings first, then join.'],
  ['ACCOUNT_RESTRICTED', "Your account can't join the leaderboard right now."],
]);

/**
 * An error of another class gives false and an unlisted code gives undefined, so both end at the
 * general text.
 */
const joinError = (error: unknown): string =>
  (error instanceof ApiError && REFUSALS.get(error.code)) ||
  'Could not join the leaderboard. Check your connection and try again.';

function JoinCard({ preview, inWindow }: { preview?: LeaderboardEntry; inWindow: string }) {
  // The empty object lets the fields be taken out before the account has been read.
  const { avatarUrl, publicVisibility } = useOwnAccount().value?.profile ?? {};
  const staysPrivate = publicVisibility === true ? '' : ' Your profile stays private.';
  const { saving, save } = useSaving();
  const [error, setError] = useState<string | null>(null);
  const [isJoined, setJoined] = useState(false);
  // Catches its own failure, so `save` sees it finish either way, and the outcome is told through
  // state. An earlier error is cleared first, so that it doesn't stand beside a new attempt.
  async function join(): Promise<void> {
    setError(null);
    try {
      await joinLeaderboard();
      setJoined(true);
      // Comes after the join has succeeded, since a board read earlier would still lack the
      // viewer. Nothing waits for it: `isJoined` has already swapped the card for the notice.
      void leaderboard.expire();
    } catch (cause) {
      setError(joinError(cause));
    }
  }
  // The viewer's place stands here once the rankings tell it.
  if (isJoined) return <Notice title={ON_BOARD} />;
  // With a preview, the card shows the rank and profit the viewer would have; without one, both
  // are left out and the text only explains what joining shows.
  return (
    <>
      <YouCard
        rank={preview?.rank}
        name="Join the leaderboard"
        sub={
          preview
            ? `You'd rank #${preview.rank} ${inWindow}. Joining shows your username, photo and trading stats.`
            : `Show your username, photo and trading stats to other traders.${staysPrivate}`
        }
        amount={preview && boardPnl(preview.totalPnlUsd)}
        avatarUri={avatarUrl}
        action={{ label: 'Join', onPress: () => void save(join), busy: saving }}
      />
      <ErrorText text={error} />
    </>
  );
}

/**
 * The rank comes from the entry and not from the place in the list, so the numbers are right even
 * if ranks are shared or skipped.
 */
function Rankings({ entries }: Pick<Board, 'entries'>) {
  return (
    <View style={styles.list}>
      {entries.map((entry) => {
        const { userId, rank, profile, totalPnlUsd } = entry;
        return (
          <LeaderCard
            key={userId}
            moderation={personTarget(userId, profile)}
            rank={rank}
            name={nameOf(profile, 'trader')}
            sub={figureLine(boardStats(entry))}
            amount={boardPnl(totalPnlUsd)}
            badge={rewardTierBadge(entry)}
            avatarUri={profile?.avatarUrl}
          />
        );
      })}
      <Text style={styles.note}>
        Ranked by realized profit before fees. Updates every few minutes.
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: 8 },
  note: { marginTop: 8, ...textStyles.footnote, textAlign: 'center', color: colors.textMid },
});
