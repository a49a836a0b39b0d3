/*
 * Keeps what an order's route saved, in a small memory map and in secure storage. Remembering
 * checks and copies the saving, puts it in memory at once and queues the write. The synchronous
 * lookup sees memory only, while the asynchronous read falls back to storage and refills memory
 * from it. Storage has one record per order and one index per user, oldest order first, which
 * tells which records to remove when the list grows too long. Writes and reads of storage share
 * one queue.
 */
import { dropOldest } from '../lib/boundedCache';
import { createGate } from '../lib/gate';
import { userIdHex } from '../lib/hexId';
import { isOpaqueId } from '../lib/opaqueId';
import { isRecord, parseJson } from '../lib/record';
import { secureStore } from '../platform/secureStore';
import type { SecretStorage } from '../wallet/savedRecords';
import { tradeReviewVenueName } from './routeLegs';
import type { QuotedSaving } from './venueReviewTypes';

/**
 * Shared by all users of an instance, while the stored limit counts per user.
 */
const MAX_IN_MEMORY = 20;
const MAX_LISTED = 50;
/** A value of the secure store may not be larger. */
const MAX_INDEX_BYTES = 2048;
const LEAST_SAVING_USD = 0.005;

const FIGURES = [
  'extraShares',
  'routeShares',
  'aloneShares',
  'aloneCostUsd',
  'routeCostUsd',
  'savedUsd',
  'budgetUsd',
] as const;

/**
 * Number.isFinite is false for strings, so '5' is refused along with NaN and infinity.
 */
const isAbove0 = (value: unknown): value is number => Number.isFinite(value) && Number(value) > 0;

/**
 * Guards both new savings and records read back. The amount must be a positive whole number of at
 * most 18 digits without a leading zero; it stays text because such a number can exceed what a
 * JavaScript number holds exactly.
 */
const isSaving = (value: unknown): value is QuotedSaving =>
  isRecord(value) &&
  isOpaqueId(value.venue) &&
  isOpaqueId(value.name) &&
  FIGURES.every((figure) => isAbove0(value[figure])) &&
  Number(value.savedUsd) >= LEAST_SAVING_USD &&
  (value.routeVenue === null || isOpaqueId(value.routeVenue)) &&
  isOpaqueId(value.conditionId) &&
  (value.outcomeIndex === 0 || value.outcomeIndex === 1) &&
  typeof value.amountAtomic === 'string' &&
  /^[1-9]\d{0,17}$/.test(value.amountAtomic);

/** Only the known fields are kept. */
function savingOf(value: unknown): QuotedSaving | null {
  if (!isSaving(value)) return null;
  // Building a new object also cuts the tie to the caller's one, so a later change there can't
  // reach the held saving or the queued write.
  const { venue, name, extraShares, routeShares, aloneShares, aloneCostUsd } = value;
  const { routeCostUsd, savedUsd, budgetUsd } = value;
  const { routeVenue, conditionId, outcomeIndex, amountAtomic } = value;
  return {
    venue,
    name,
    extraShares,
    routeShares,
    aloneShares,
    aloneCostUsd,
    routeCostUsd,
    savedUsd,
    budgetUsd,
    routeVenue,
    conditionId,
    outcomeIndex,
    amountAtomic,
  };
}

/**
 * Counts UTF-8 bytes: encoding writes each escaped byte as % and two digits, and each such group
 * becomes one character. 'é' turns into %C3%A9 and counts 2.
 */
const bytesOf = (text: string): number => encodeURIComponent(text).replace(/%../g, '.').length;
const indexText = (orders: readonly string[]): string => JSON.stringify({ v: 1, orders });
/**
 * A single order is never too long, so the eviction loop ends and the newest order stays listed.
 */
const isTooLong = (orders: readonly string[]): boolean =>
  orders.length > MAX_LISTED || (orders.length > 1 && bytesOf(indexText(orders)) > MAX_INDEX_BYTES);

function ordersOf(text: string | null): string[] {
  const index = text ? parseJson(text) : null;
  // An index of another shape or version counts as empty, and entries that aren't valid ids are
  // dropped.
  return isRecord(index) && index.v === 1 && Array.isArray(index.orders)
    ? index.orders.filter(isOpaqueId)
    : [];
}

/** What an order saved when it was quoted, for its receipt: also after a restart. */
export function createQuotedSavings({ storage }: { storage: SecretStorage }) {
  const held = new Map<string, QuotedSaving>();
  const inTurn = createGate(1);

  // A JSON array keeps the two ids apart: joined plainly, 'a' with 'bc' would equal 'ab' with 'c'.
  const pairOf = (userId: string, orderId: string) => JSON.stringify([userId, orderId]);
  const indexKey = (userId: string) => `murn.agg.savings.${userIdHex(userId)}`;
  const recordKey = (userId: string, orderId: string) =>
    `murn.agg.saving.${userIdHex(userId)}.${userIdHex(orderId)}`;

  /** One job after another: a read sees what was remembered before it. */
  const enqueue = <T>(job: () => Promise<T>) => inTurn(job).catch(() => null);

  function hold(userId: string, orderId: string, saving: QuotedSaving): void {
    const pair = pairOf(userId, orderId);
    // A Map keeps the place of a key that is set again, so the pair is deleted first to count as
    // the newest.
    held.delete(pair);
    held.set(pair, saving);
    dropOldest(held, MAX_IN_MEMORY);
  }

  async function store(userId: string, orderId: string, saving: QuotedSaving): Promise<void> {
    const listed = ordersOf(await storage.get(indexKey(userId)));
    // An order stored again moves to the end instead of being listed twice.
    const orders = [...listed.filter((id) => id !== orderId), orderId];
    const evicted: string[] = [];
    while (isTooLong(orders)) evicted.push(...orders.splice(0, 1));
    // The index goes before the record. If the record's write then fails, the index names an order
    // that reads as null; the other way round, a record could stay that no index lists for
    // removal.
    await storage.set(indexKey(userId), indexText(orders));
    // A failed removal is ignored so that the new record is still written.
    for (const id of evicted) await storage.remove(recordKey(userId, id)).catch(() => {});
    const record = JSON.stringify({ v: 1, userId, orderId, saving });
    await storage.set(recordKey(userId, orderId), record);
  }

  async function restore(userId: string, orderId: string): Promise<QuotedSaving | null> {
    const text = await storage.get(recordKey(userId, orderId));
    const record = text ? parseJson(text) : null;
    if (!isRecord(record) || record.v !== 1) return null;
    // The record carries the plain ids, and one that belongs to another user or order is refused.
    if (record.userId !== userId || record.orderId !== orderId) return null;
    const saving = savingOf(record.saving);
    if (saving) hold(userId, orderId, saving);
    return saving;
  }

  const quotedSavingFor = (userId: unknown, orderId: unknown): QuotedSaving | null =>
    typeof userId === 'string' && typeof orderId === 'string'
      ? (held.get(pairOf(userId, orderId)) ?? null)
      : null;

  return {
    quotedSavingFor,
    rememberQuotedSaving(userId: string, orderId: string, given: QuotedSaving): void {
      const saving = savingOf(given);
      if (!saving || !isOpaqueId(userId) || !isOpaqueId(orderId)) return;
      hold(userId, orderId, saving);
      // The caller doesn't wait. If the write fails, enqueue turns that into null and the saving
      // lives on in memory only.
      void enqueue(() => store(userId, orderId, saving));
    },
    async readQuotedSaving(userId: string, orderId: string): Promise<QuotedSaving | null> {
      const known = quotedSavingFor(userId, orderId);
      // A saving in memory is returned without waiting for the queue, and invalid ids end here
      // with null, before storage is touched.
      if (known || !isOpaqueId(userId) || !isOpaqueId(orderId)) return known;
      return enqueue(() => restore(userId, orderId));
    },
  };
}

/**
 * These functions belong to one instance, so their callers share the same memory and queue.
 */
export const { quotedSavingFor, rememberQuotedSaving, readQuotedSaving } = createQuotedSavings({
  storage: secureStore,
});

export const receiptRouteLabel = ({ routeVenue }: Pick<QuotedSaving, 'routeVenue'>): string =>
  routeVenue ? `${tradeReviewVenueName(routeVenue)} via Auto` : 'Auto route';
