/*
 * Decides which share sheet is open: the code card, the rank card or none. The choice is `sharing`
 * in the community state, which buttons on the pages set and closing a sheet sets back to null.
 * The rank card is filled from the viewer's entry on the board of the window now chosen.
 */
import { useOwnAccount, useReferralCode, useViewerId } from '../people/ownAccount';
import { LeaderboardCard } from '../people/share/LeaderboardCard';
import { ReferralCard } from '../people/share/ReferralCard';
import { ShareSheet } from '../people/share/ShareSheet';
import { useReading } from '../ui/useReading';
import { BOARD_WINDOWS, type Community } from './communityState';
import { NO_CODE } from './ReferralsPage';
import { boardPnl, viewerEntry } from './ranking';
import { leaderboard } from './readings';
import { useCommunityState } from './useCommunityState';

/** The picture that the viewer is about to post. */
export function Sharing({ community }: { community: Community }) {
  const sharing = useCommunityState(community, 'sharing');
  const window = useCommunityState(community, 'boardWindow');
  const board = useReading(leaderboard, BOARD_WINDOWS[window]).value;
  const viewerId = useViewerId();
  const code = useReferralCode(viewerId).value?.code;
  const profile = useOwnAccount().value?.profile;
  const own = board ? viewerEntry(board, viewerId) : undefined;
  const close = () => community.set({ sharing: null });

  // This card needs no place on the board. The board's photo is preferred if there is one, then
  // the account's.
  if (sharing === 'referral') {
    return (
      <ShareSheet title="Share your code" onClose={close}>
        <ReferralCard
          d={{
            code: code ?? NO_CODE,
            handle: profile?.handle || 'trader',
            avatarUri: own?.profile?.avatarUrl ?? profile?.avatarUrl ?? undefined,
          }}
        />
      </ShareSheet>
    );
  }
  // Only an explicit `false` counts as unranked, just as in UserBoard's Standing. While the board
  // is still missing nothing shows, but `sharing` stays set, so the card appears once the entry is
  // there.
  if (sharing !== 'rank' || !own || own.ranked === false) return null;
  const { rank, winRatePct, marketsTraded } = own;
  // `positive` is read off this text: a leading "-" means a loss, and anything else counts as a
  // gain.
  const pnl = boardPnl(own.totalPnlUsd);
  return (
    <ShareSheet title="Share your rank" onClose={close}>
      <LeaderboardCard
        d={{
          handle: own.profile?.handle || own.profile?.displayName || profile?.handle || 'trader',
          avatarUri: own.profile?.avatarUrl ?? undefined,
          rank,
          winRate: typeof winRatePct === 'number' ? `${Math.round(winRatePct)}%` : '—',
          trades: String(marketsTraded ?? '—'),
          pnl,
          positive: !pnl.startsWith('-'),
        }}
      />
    </ShareSheet>
  );
}
