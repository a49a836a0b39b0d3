/*
 * Turns an untyped server reply into a checked read, and that read into a view with the same
 * fields in every case. The small readers throw on a bad value; parseGuildBonusRead catches that
 * for a shown bonus and gives null. guildBonusViewOf maps null to the hidden view, so screens need
 * no separate case for a failed reply. The lookups at the end work on the view alone.
 */
import {
  every,
  flag,
  id,
  list,
  nullable,
  oneOf,
  orElse,
  type Read,
  type Reader,
  record,
} from '../../lib/reader';
import { isRecord } from '../../lib/record';

/** In the order in which people usually pass through them. */
export const GUILD_BONUS_VIEWER_STATES = [
  'not_joined',
  'joined_no_deposit',
  'guild_full_no_spot',
  'spot_claimed',
  'in_progress',
  'held',
  'checking_trades',
  'credited',
  'claimed',
] as const;

/**
 * Bounds an amount to 1 to 30 digits, without sign, point or spaces.
 */
const ATOMIC = /^\d{1,30}$/;

const whole: Reader<number> = (value) => {
  if (Number.isSafeInteger(value) && Number(value) >= 0) return Number(value);
  throw new Error('Expected a whole number.');
};

/**
 * Amounts stay text because a number is exact only up to 2^53 - 1. Whole numbers are accepted too
 * and turned into digits; text that misses the pattern falls through to whole, which throws.
 */
const atomic: Reader<string> = (value) => {
  const digits = typeof value === 'string' && ATOMIC.test(value) ? value : String(whole(value));
  // The lookahead keeps the last digit: '000100' becomes '100' and '000' becomes '0'. Equal
  // amounts are then equal as text.
  return digits.replace(/^0+(?=\d)/, '');
};

/**
 * Only undefined gets the fallback. A field that is present but wrong still goes to its reader and
 * can fail the reply.
 */
const unlessAbsent =
  <T>(read: Reader<T>, otherwise: T): Reader<T> =>
  (value) =>
    value === undefined ? otherwise : read(value);

/**
 * Hands back the text as it came, not a Date; parsing merely proves that it can be read.
 */
const dateText: Reader<string> = (value) => {
  if (Number.isFinite(Date.parse(id(value)))) return id(value);
  throw new Error('Expected a date and time.');
};

/** Leaves out what the server adds beside the named fields, so that only real news redraw. */
function only<F extends Parameters<typeof record>[0]>(fields: F) {
  const read = record(fields);
  const names = new Set(Object.keys(fields));
  return (value: unknown): ReturnType<typeof read> => {
    // Filters this level only, so a nested shape has to be wrapped in `only` itself.
    const known = Object.entries(read(value)).filter(([name]) => names.has(name));
    return Object.fromEntries(known) as ReturnType<typeof read>;
  };
}

const readCampaign = only({
  id,
  status: oneOf('on', 'testers'),
  spotsLeftTotal: whole,
  budgetFull: unlessAbsent(flag, false),
  bonusAtomic: atomic,
  buyMinCount: whole,
  buyMinAtomic: atomic,
  followMin: whole,
});
export type GuildBonusCampaign = Read<typeof readCampaign>;

/**
 * These fields are read inside a list, so a fault costs one guild and not the reply.
 */
const readGuild = only({
  id,
  slug: id,
  name: id,
  avatarUrl: nullable(id),
  verified: flag,
  spotsTotal: whole,
  spotsLeft: whole,
  full: flag,
});
export type GuildBonusGuild = Read<typeof readGuild>;

const readSteps = only({
  joined: flag,
  deposit: only({ done: flag }),
  buys: only({ count: whole, atomic, done: flag }),
  follows: only({ count: whole, done: flag }),
});
export type GuildBonusSteps = Read<typeof readSteps>;

/**
 * A state that isn't in GUILD_BONUS_VIEWER_STATES fails the whole reply, so a new one must be
 * added there before the server sends it.
 */
const readViewer = only({
  state: oneOf(...GUILD_BONUS_VIEWER_STATES),
  inBonusGuildIds: every(id),
  spot: nullable(only({ guildId: id, number: whole, claimedAt: nullable(dateText) })),
  steps: readSteps,
  earnedUnclaimed: unlessAbsent(flag, false),
  canTakeSpot: unlessAbsent(flag, true),
});
export type GuildBonusViewer = Read<typeof readViewer>;

const readShown = only({ campaign: readCampaign, guilds: list(readGuild), viewer: readViewer });
type Shown = Read<typeof readShown>;

/** Another account on this phone holds a spot in one of these guilds. */
type PhoneUsed = { bonusGuildIds: string[] };
/**
 * A malformed list counts as empty here, which leaves a valid hidden reply instead of a failed
 * one.
 */
const readPhoneGuilds = orElse(every(id), []);

export type GuildBonusRead = ({ show: true } & Shown) | { show: false; phoneUsed?: PhoneUsed };

export type GuildBonusView = {
  shown: boolean;
  campaign: GuildBonusCampaign | null;
  guilds: readonly GuildBonusGuild[];
  viewer: GuildBonusViewer | null;
  /** Nothing has been read yet for whoever has just signed in. */
  loading: boolean;
  phoneUsed: PhoneUsed | null;
};

/** Null for a reply that makes no sense. */
export function parseGuildBonusRead(reply: unknown): GuildBonusRead | null {
  if (!isRecord(reply)) return null;
  // Strict comparison: a `show` that is neither true nor false makes the reply null.
  if (reply.show === true) {
    const shown = orElse(readShown, null)(reply);
    return shown && { show: true, ...shown };
  }
  if (reply.show !== false) return null;
  const bonusGuildIds = reply.phoneUsed === true ? readPhoneGuilds(reply.bonusGuildIds) : [];
  return bonusGuildIds.length > 0 ? { show: false, phoneUsed: { bonusGuildIds } } : { show: false };
}

/**
 * One frozen object serves all plain hidden views, so its reference stays the same. The list is
 * frozen separately because Object.freeze is shallow.
 */
export const GUILD_BONUS_HIDDEN: GuildBonusView = Object.freeze({
  shown: false,
  campaign: null,
  guilds: Object.freeze([]),
  viewer: null,
  loading: false,
  phoneUsed: null,
});

export function guildBonusViewOf(read: GuildBonusRead | null): GuildBonusView {
  if (!read) return GUILD_BONUS_HIDDEN;
  if (read.show) {
    const { campaign, guilds, viewer } = read;
    return { shown: true, campaign, guilds, viewer, loading: false, phoneUsed: null };
  }
  return read.phoneUsed ? { ...GUILD_BONUS_HIDDEN, phoneUsed: read.phoneUsed } : GUILD_BONUS_HIDDEN;
}

/**
 * Six decimals: '10000000' gives 10. Very large amounts are rounded by Number, so the result suits
 * display, not sums that must be exact.
 */
export const bonusAtomicUsd = (amount: unknown): number | null =>
  typeof amount === 'string' && ATOMIC.test(amount) ? Number(amount) / 1_000_000 : null;

export function findBonusGuild(
  { shown, guilds }: GuildBonusView,
  idOrSlug: string | null | undefined,
): GuildBonusGuild | null {
  if (!shown || !idOrSlug) return null;
  return guilds.find(({ id, slug }) => id === idOrSlug || slug === idOrSlug) ?? null;
}

/**
 * Compares ids only, unlike findBonusGuild, which also takes a slug.
 */
export const bonusPhoneUsed = (
  { phoneUsed }: GuildBonusView,
  guildId: string | null | undefined,
): boolean => Boolean(guildId && phoneUsed?.bonusGuildIds.includes(guildId));
