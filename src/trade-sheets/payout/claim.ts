/*
 * Runs one payout claim as a small store: what is known about the claim is read, published as
 * state, and acted on when asked. `focus` starts a read and listens for money events, `refresh`
 * publishes what `read` gathers, and `act` sends a claim or follows up one that exists. `revision`
 * makes work begun before a newer start or a blur drop its answer, while `busy` keeps reads out
 * during a send. `act` needs the very `data` object now in state, so a read has to finish before
 * anything can be sent.
 */
import { isRecord, parseJson } from '../../lib/record';
import { createState } from '../../lib/state';
import { isOperationPending } from '../../money/operationState';
import { validTradeOrderId } from '../../money/pendingTrade';
import {
  type AggRedemption,
  type PendingRedemption,
  REDEMPTION_OTHER_CLAIM_MESSAGE,
  REDEMPTION_PAUSED_MESSAGE,
  type RedemptionOutcome,
  type RedemptionRefusal,
  redemptionOutcome,
  redemptionRefusalCopy,
  redemptionScope,
  requestedIds,
  sameOutcomes,
  validOutcomeIds,
} from '../../money/redemptions';
import { isFinalStatus } from '../../server/insightsBundle';
import type { AggPosition, InsightsOrder, InsightsSnapshot } from '../../server/records/insights';
import { ownRedemptions } from '../../trading/payoutActivity';
import { moneyLockCopy, type OpenMoneyReason, type OpenMoneyRow } from '../../wallet/openMoney';
import type { Live } from '../../wallet/owner';

/**
 * `record` and `pending` both null means nothing has been claimed yet, and only then does `read`
 * look up `positions` and `openOrders`.
 */
export type RedemptionData = {
  userId: string;
  /** The claim saved on this device, if it is this one. */
  pending: PendingRedemption | null;
  record: AggRedemption | null;
  positions: AggPosition[];
  /**
   * Null when the given text holds no valid list of outcome ids; a new claim can't be sent then,
   * though one that exists can still be followed.
   */
  ids: string[] | null;
  /** Another claim of the user has to be looked after first. */
  otherOpen: boolean;
  /** Orders on what is to be paid out. */
  openOrders: InsightsOrder[];
};

export type ClaimState = {
  /**
   * Null until a read succeeds, and again after a failed one, unless that was a quiet read with a
   * record on show.
   */
  data: RedemptionData | null;
  loading: boolean;
  working: boolean;
  error: string | null;
  /**
   * Outlives a blur and a refresh unless its `next` is 'retry', so leaving and coming back doesn't
   * hide why a claim was refused.
   */
  refusal: RedemptionRefusal | null;
};

type Target = { identity: string | null; outcomeIds?: string; redemptionId?: string };

/**
 * Everything that reaches outside comes in here, so the claim logic itself touches no server,
 * clock or storage directly.
 */
type Setup = {
  now: () => number;
  randomUuid: () => string;
  getMe: () => Promise<{ userId: string }>;
  getAggInsights: (timeframe: 'lifetime') => Promise<InsightsSnapshot>;
  getAggRedemptions: () => Promise<unknown>;
  readPendingRedemption: (userId: string) => Promise<PendingRedemption | null>;
  readRedemption: (userId: string, id: string, live?: Live) => Promise<AggRedemption>;
  resolvePendingRedemption: (userId: string, live?: Live) => Promise<AggRedemption>;
  submitRedemption: (claim: PendingRedemption, live?: Live) => Promise<AggRedemption>;
  openMoneyBeforeSend: (identity: string) => Promise<readonly OpenMoneyRow[]>;
  openMoneyBehind: (identity: string, refusal: unknown) => Promise<readonly OpenMoneyRow[]>;
  readOpenMoney: (identity: string, reason: OpenMoneyReason) => Promise<void>;
  followOrder: (orderId: string) => void;
  openRows: (identity: string) => readonly OpenMoneyRow[];
  subscribeMoneyStatus: (listener: (closed: boolean) => void) => () => void;
  subscribeMoneySettled: (listener: () => void) => () => void;
};

const UNVERIFIED = 'Your payout could not be verified. Refresh to check again.';
const UNCONFIRMED =
  'We could not confirm this payout. Check its status before trying another claim.';

export function parseIds(text: string | undefined): string[] | null {
  const ids = parseJson(text ?? '');
  return validOutcomeIds(ids) ? ids : null;
}

/**
 * The flag tells a claim known not to have gone out from a failure whose result is unknown; `act`
 * shows UNCONFIRMED for the latter.
 */
const notSent = (message: string): Error =>
  Object.assign(new Error(message), { redemptionNotSent: true });

export const notSentCopy = (error: unknown): string | null =>
  isRecord(error) && error.redemptionNotSent === true && typeof error.message === 'string'
    ? error.message
    : null;

/**
 * One venue entry that isn't a record makes the whole position count as not holding the outcome. A
 * leg of size 0 doesn't count either.
 */
const holds = ({ venues }: AggPosition, id: string): boolean =>
  Array.isArray(venues) &&
  venues.every(isRecord) &&
  venues.some((leg) => leg.venueMarketOutcomeId === id && leg.size > 0);

export const claimOutcome = (data: RedemptionData | null): RedemptionOutcome | null =>
  data?.record ? redemptionOutcome(data.record) : null;

/** The positions behind a claim; none unless exactly one of them pays for each outcome. */
function claimablePositions(
  { positions }: InsightsSnapshot,
  ids: readonly string[],
): AggPosition[] {
  const paid = (id: string) =>
    positions.filter((position) => position.payoutEligible === true && holds(position, id));
  // With ids a and b, where two eligible positions hold a, the count for a is 2 and nothing is
  // claimable, even if b has just one.
  if (!ids.every((id) => paid(id).length === 1)) return [];
  // Filtering positions instead of mapping ids lists a position once even when it holds two of the
  // ids.
  return positions.filter((position) => ids.some((id) => holds(position, id)));
}

const openOrdersOn = (positions: readonly AggPosition[], { orders }: InsightsSnapshot) =>
  orders.filter(
    ({ positionId, status }) =>
      !isFinalStatus(status) && positions.some(({ id }) => id === positionId),
  );

/** One payout, from its first look to its end. Money moves only in `act`, and only once. */
export function createClaim({ identity, outcomeIds, redemptionId }: Target, setup: Setup) {
  const first: ClaimState = {
    data: null,
    loading: identity !== null,
    working: false,
    error: null,
    refusal: null,
  };
  const state = createState(first);
  let isFocused = false;
  let revision = 0;
  let busy = false;
  let paused = false;
  /** The last claim was refused because earlier money was open. */
  let heldBack = false;
  /** The claim this is about: once it has ended, nothing that is saved leads back to it. */
  let followed: string | undefined;

  const isCurrent = () => isFocused && identity !== null;

  // Starts a new piece of work and outdates earlier ones. If this call moves `revision` from 3 to
  // 4, its check holds until a blur or another start makes it 5.
  function begin(): Live {
    revision++;
    const own = revision;
    return () => revision === own;
  }

  // `own` is the saved claim only where its scope says it belongs to this payout; `record` adds
  // its idempotency key to that comparison.
  async function savedClaim(userId: string, ids: string[] | null, record?: AggRedemption | null) {
    const saved = await setup.readPendingRedemption(userId);
    const scope = redemptionScope(saved, ids ?? undefined, redemptionId, record?.idempotencyKey);
    return { saved, scope, own: scope === 'own' ? saved : null };
  }

  /** What can't be claimed any more may have been claimed on another phone. */
  async function claimedElsewhere(userId: string, ids: string[]): Promise<AggRedemption> {
    // Rows that can't be read count as no rows, which ends in UNVERIFIED rather than in an offer
    // to claim.
    const rows = ownRedemptions(await setup.getAggRedemptions(), userId) ?? [];
    const claim = rows.find(
      (row) =>
        row.state !== 'created' &&
        sameOutcomes(requestedIds(row.request), ids) &&
        !['not_sent', 'failed'].includes(redemptionOutcome(row)),
    );
    if (!claim) throw new Error(UNVERIFIED);
    return claim;
  }

  async function read(): Promise<RedemptionData> {
    // Checked before any request goes out, so a malformed id from the caller never reaches the
    // server.
    if (redemptionId !== undefined && !validTradeOrderId(redemptionId)) throw new Error(UNVERIFIED);
    const { userId } = await setup.getMe();
    const ids = parseIds(outcomeIds);
    let { saved, scope, own } = await savedClaim(userId, ids);
    if (scope === 'other' && saved?.redemptionId) {
      // Reading it settles it, where it has ended.
      await setup.readRedemption(userId, saved.redemptionId).catch(() => {});
      ({ saved, scope, own } = await savedClaim(userId, ids));
    }
    // The id given by the caller wins, then the saved claim's, then the one followed earlier. A
    // saved claim without an id yet clears `followed`, so no older record is shown in its place.
    followed = redemptionId ?? (own ? own.redemptionId : followed);
    let record = followed ? await setup.readRedemption(userId, followed) : null;
    let positions: AggPosition[] = [];
    let openOrders: InsightsOrder[] = [];
    if (!record && !own && ids) {
      const snapshot = await setup.getAggInsights('lifetime');
      // A partial list could lack a position that is still there, and the missing position would
      // be taken for one already claimed.
      const isWhole = snapshot.userId === userId && snapshot.coverage.positions.complete === true;
      if (!isWhole) throw new Error(UNVERIFIED);
      positions = claimablePositions(snapshot, ids);
      openOrders = openOrdersOn(positions, snapshot);
      if (positions.length === 0) record = await claimedElsewhere(userId, ids);
      // Remembered so that the next read goes straight to this record instead of searching the
      // positions again.
      followed = record?.id;
    }
    // Read once more because reading the record may have settled the saved claim, and now the
    // record's key can help to match it.
    const last = await savedClaim(userId, ids, record);
    const otherOpen = last.scope === 'other' && !record && ids !== null;
    return { userId, pending: last.own, record, positions, ids, otherOpen, openOrders };
  }

  /** `quietly`: what is shown stays until the answer is there. */
  async function refresh(quietly = false): Promise<void> {
    // A read during `act` would outdate its `live` check and lose the answer to the claim, so it
    // is skipped; `act` catches up at the end where needed.
    if (!isCurrent() || busy) return;
    const live = begin();
    const { refusal: told } = state.get();
    const refusal = told?.next === 'retry' ? null : told;
    if (!quietly) state.set({ data: null, loading: true, working: false, error: null, refusal });
    // Taken after the reset above: a loud refresh has nothing to carry over, and only a quiet one
    // can keep the positions on show.
    const shown = state.get().data;
    try {
      const data = await read();
      if (!live()) return;
      // What is being paid out keeps its card.
      if (shown && (data.record || data.pending)) data.positions = shown.positions;
      state.set({ data, loading: false, error: refusal?.message ?? obstacle(data), refusal });
    } catch {
      // News that can't be followed up takes no claim out of sight.
      if (!live() || (quietly && state.get().data?.record)) return;
      const error = refusal?.message ?? UNVERIFIED;
      state.set({ data: null, loading: false, error, refusal });
    }
  }

  /** Why nothing can be claimed, for as long as that holds. */
  function obstacle({ otherOpen, openOrders }: RedemptionData): string | null {
    if (otherOpen) return REDEMPTION_OTHER_CLAIM_MESSAGE;
    // Stays set only while unfinished orders remain on these positions. With two open it holds and
    // the claim stays paused; with none it drops, and only another refused claim can set it again.
    heldBack &&= openOrders.length > 0;
    if (!heldBack) return null;
    for (const { journalOrderId } of openOrders) {
      if (journalOrderId) setup.followOrder(journalOrderId);
    }
    return REDEMPTION_PAUSED_MESSAGE;
  }

  // The order prevents a second claim: a saved one is resolved and a known record is read again
  // before a new one is considered. Open money is looked up last, just before submitting, and
  // stops the claim if there is any.
  async function send(person: string, data: RedemptionData, live: Live): Promise<AggRedemption> {
    const { userId, pending, record, ids, otherOpen } = data;
    if (otherOpen) throw notSent(REDEMPTION_OTHER_CLAIM_MESSAGE);
    if (pending) return setup.resolvePendingRedemption(userId, live);
    if (record) return setup.readRedemption(userId, record.id, live);
    if (!ids) throw new Error('No payout selected');
    const open = await setup.openMoneyBeforeSend(person);
    if (open.length > 0) {
      paused = true;
      throw notSent(moneyLockCopy(open) ?? REDEMPTION_PAUSED_MESSAGE);
    }
    // A fresh key is made only here. Once this claim is saved, a later try takes the `pending`
    // path above and doesn't get a new key.
    return setup.submitRedemption(
      {
        userId,
        venueMarketOutcomeIds: ids,
        idempotencyKey: `redeem-${setup.randomUuid()}`,
        createdAt: setup.now(),
      },
      live,
    );
  }

  /** Does what the sheet offered when it showed `seen`; anything newer was never agreed to. */
  async function act(seen: RedemptionData | null): Promise<void> {
    const { data, refusal: kept } = state.get();
    // Compared by identity: each read publishes a new object, so a tap on an older view does
    // nothing even if the contents are equal.
    if (!isFocused || identity === null || busy || !data || data !== seen) return;
    if (kept?.next === 'done') return;
    const live = begin();
    // Set before the first await, so a second tap in the same moment finds it and returns.
    busy = true;
    paused = false;
    heldBack = false;
    state.set({ working: true, error: null, refusal: null });
    try {
      const record = await send(identity, data, live);
      // Set before the steps below, so that if one of them fails the next read still leads to this
      // record.
      followed = record.id;
      if (redemptionOutcome(record) === 'pending') void setup.readOpenMoney(identity, 'focus');
      const { own } = await savedClaim(data.userId, data.ids, record);
      if (live()) state.set({ data: { ...data, record, pending: own }, working: false });
    } catch (error) {
      heldBack = isOperationPending(error);
      // Not awaited, so the error shows at once; `paused` may turn true a little later and lets
      // the money listeners refresh when the lock lifts.
      void setup.openMoneyBehind(identity, error).then((open) => {
        if (open.length > 0) paused = true;
      });
      const message = notSentCopy(error);
      const refusal = message === null ? null : redemptionRefusalCopy(error);
      // If the saved claim can't be read, the one already known is kept, since dropping it would
      // make the payout look unclaimed.
      const pending = await savedClaim(data.userId, data.ids, data.record).then(
        ({ own }) => own,
        () => data.pending,
      );
      if (live()) {
        state.set({
          data: { ...data, pending },
          working: false,
          refusal,
          error: refusal?.message ?? message ?? UNCONFIRMED,
        });
      }
    } finally {
      busy = false;
      // The sheet was left and is back: what it shows is from before.
      if (isFocused && !live()) void refresh();
    }
  }

  function focus(): () => void {
    isFocused = true;
    void refresh();
    const isLocked = () => identity !== null && setup.openRows(identity).length > 0;
    const stopListening = setup.subscribeMoneyStatus((closed) => {
      // A closed status always leads to a refresh. Otherwise one is due only if a claim was paused
      // and no open rows are left.
      if (!closed && (!paused || isLocked())) return;
      paused = false;
      void refresh(true);
    });
    const stopHearing = setup.subscribeMoneySettled(() => {
      const { data, loading, refusal } = state.get();
      // No outcome yet counts as not over, like 'pending'; a finished claim has no more news to
      // fetch.
      const isOver = !['pending', null].includes(claimOutcome(data));
      if (loading || refusal || isOver || (paused && isLocked())) return;
      void refresh(true);
    });
    return () => {
      isFocused = false;
      // Outdates reads and sends under way, so their answers can't overwrite the reset state
      // below.
      revision++;
      stopListening();
      stopHearing();
      state.set({ ...first, refusal: state.get().refusal });
    };
  }

  return { subscribe: state.subscribe, get: state.get, focus, refresh, act, isCurrent };
}
