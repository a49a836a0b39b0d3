import { StyleSheet, Text, View } from 'react-native';
import { personTarget } from '../people/moderationSlot';
import { nameOf } from '../people/personName';
import { LeaderCard } from '../people/ranking/LeaderCard';
import { rewardTierBadge } from '../people/rewardTier';
import { Notice } from '../ui/Notice';
import { SegmentedPill } from '../ui/SegmentedPill';
import { colors, textStyles } from '../ui/theme';
import { ActionError } from './ActionError';
import { BOARD_WINDOWS, type Board, type BoardWindow, viewerOf } from './communityState';
import type { Community } from './createCommunity';
import { LeaderSkeleton } from './Loading';
import { ReadError } from './ReadError';
import { boardPnl, boardStats, hasActivity, viewerEntry } from './ranking';
import { useCommunityState } from './useCommunityState';
import { YouCard } from './YouCard';

const WINDOWS = Object.keys(BOARD_WINDOWS) as BoardWindow[];

/** Traders by realized profit. */
export function UserBoard({ community }: { community: Community }) {
  const window = useCommunityState(community, 'boardWindow');
  const { value: board, error } = useCommunityState(community, 'board');
  const joinError = useCommunityState(community, 'boardJoinError');
  return (
    <>
      <SegmentedPill fill items={WINDOWS} value={window} onChange={community.showBoard} />
      {board ? <Standing community={community} board={board} window={window} /> : null}
      {board?.viewerJoined === false ? <ActionError text={joinError} /> : null}
      {error ? (
        <ReadError error={error} onRetry={() => community.reads.board.load()} />
      ) : board === null ? (
        <LeaderSkeleton label="Loading rankings" count={6} />
      ) : (
        <Rankings entries={board.entries} />
      )}
    </>
  );
}

type StandingProps = { community: Community; board: Board; window: BoardWindow };

function Standing({ community, board, window }: StandingProps) {
  const viewerId = viewerOf({ account: useCommunityState(community, 'account') });
  const photo = useCommunityState(community, 'profile').value?.avatarUrl;
  const joining = useCommunityState(community, 'joiningBoard');
  const own = viewerEntry(board, viewerId);
  if (own && own.ranked !== false) {
    return (
      <YouCard
        rank={own.rank}
        name="You"
        sub={boardStats(own) || 'No trades yet'}
        amount={boardPnl(own.totalPnlUsd)}
        avatarUri={own.profile?.avatarUrl}
        onShare={() => community.set({ sharing: 'rank' })}
      />
    );
  }
  const inWindow = window.toLowerCase();
  if (board.viewerJoined === true) {
    const when = window === 'All time' ? '' : ` ${inWindow}`;
    return <Notice title="You're on the leaderboard" text={`Make a trade${when} to get ranked.`} />;
  }
  if (board.viewerJoined === undefined) return null;
  const preview = own && hasActivity(own) ? own : undefined;
  return (
    <YouCard
      rank={preview?.rank}
      name="Join the leaderboard"
      sub={
        preview
          ? `You'd rank #${preview.rank} ${inWindow}. Joining shows your username, photo and trading stats.`
          : 'Show your username, photo and trading stats to other traders. Your profile stays private.'
      }
      amount={preview && boardPnl(preview.totalPnlUsd)}
      avatarUri={photo}
      action={{ label: 'Join', onPress: () => void community.joinBoard(), busy: joining }}
    />
  );
}

function Rankings({ entries }: Pick<Board, 'entries'>) {
  if (entries.length === 0) {
    return (
      <Notice
        title="No rankings yet"
        text="Traders who join show up here, ranked by realized profit."
      />
    );
  }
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
            sub={boardStats(entry)}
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
