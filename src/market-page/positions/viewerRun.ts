import { sameValue } from '../../lib/sameValue';
import { capturePushAuth, isCurrentPushGuard, type PushAuthGuard } from '../../push/session';
import { getMe } from '../../server/endpoints/accounts';
import type { MarketDetail } from '../../server/records/markets';
import type { GameLine } from './positionBinding';
import {
  loadViewerPosition,
  onlyWhile,
  readViewerAccount,
  type ViewerAccountRead,
  type ViewerPosition,
} from './viewerPosition';

/** News of the viewer; what is left out stands. */
export type ViewerNews = {
  userId?: string;
  found?: Pick<ViewerPosition, 'position' | 'positions'>;
};

type Options = {
  isCurrent: () => boolean;
  publish: (news: ViewerNews) => void;
  /** The account, where it is being read already. */
  ahead?: ViewerAccountRead;
};

type Look = {
  market: MarketDetail;
  lines?: readonly GameLine[];
  /** The record may be from before this look at the page began. */
  isOld: boolean;
};

/** A record read right before counts as read since. */
const JUST_BEFORE_MS = 5_000;

/** What of a market decides which positions may be bound to it. */
const trading = ({ tradeable, winner, outcomes }: MarketDetail) => [
  tradeable,
  winner,
  ...outcomes.map((outcome) => outcome.tradeable),
];

/** Finds out who looks and what they hold, for as long as one look at the page lasts. */
export function createViewerRun({ isCurrent, publish, ahead }: Options) {
  const since = Date.now() - JUST_BEFORE_MS;
  // Overlaps the read of the market, and serves the first look for positions.
  let account = ahead ?? readViewerAccount({ isCurrent }) ?? undefined;
  let latest: Look | null = null;
  let wanted: Look | null = null;
  let isReading = false;
  /** Grows when what was read may be wrong by now. */
  let turn = 0;
  /** While trading stands as in this record, the viewer is known to hold nothing. */
  let nothingIn: MarketDetail | null = null;
  let fresh: PushAuthGuard | null = null;

  /** Without their positions, people still write notes and like them. */
  async function identify(): Promise<void> {
    fresh = null;
    const guard = capturePushAuth();
    const isWanted = () => isCurrent() && isCurrentPushGuard(guard);
    if (!guard?.identity || !isWanted()) return publish({});
    const me = await getMe(onlyWhile(isWanted)).catch(() => null);
    if (!isWanted()) return;
    publish(me?.userId === guard.identity ? { userId: me.userId } : {});
  }

  async function look({ market, lines, isOld }: Look): Promise<void> {
    const begun = turn;
    const answer = await loadViewerPosition(market, { isCurrent, account, lines }).catch(
      () => null,
    );
    account = undefined;
    if (!isCurrent()) return;
    if (!answer || !isCurrentPushGuard(answer.guard)) return identify();
    const { userId, guard, stale, position, positions } = answer;
    fresh = stale ? null : guard;
    publish(stale ? { userId } : { userId, found: { position, positions } });
    const awaitsLines = market.sports?.gameKey !== undefined && !lines;
    const holdsNothing = !stale && positions.length === 0 && !awaitsLines;
    nothingIn = holdsNothing && !isOld && begun === turn ? market : null;
  }

  const needsLook = ({ market }: Look) =>
    nothingIn === null || !sameValue(trading(nothingIn), trading(market));

  async function run(): Promise<void> {
    if (isReading) return;
    isReading = true;
    while (wanted && needsLook(wanted) && isCurrent()) {
      const next: Look = wanted;
      wanted = null;
      await look(next);
    }
    isReading = false;
  }

  return {
    /** After each read of the market, begun at `readAt`, and once the lines of its game are known. */
    read(market: MarketDetail, readAt: number, lines?: readonly GameLine[]): Promise<void> {
      latest = { market, lines, isOld: readAt < since };
      wanted = latest;
      return run();
    },
    /** The viewer may hold something else by now. */
    again(): void {
      turn++;
      account = undefined;
      nothingIn = null;
      wanted = latest;
      void run();
    },
    /** What is shown is known to be true, so that it may be sold. */
    isFresh: () => isCurrent() && isCurrentPushGuard(fresh),
  };
}
