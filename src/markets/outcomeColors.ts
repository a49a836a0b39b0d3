/*
 * Gives each outcome of a market a hue and remembers the choice by market, so that colours hold
 * while probabilities move. Fixed rules for yes, parties and results without a winner come first;
 * what they leave open takes a remembered hue, then a free one. The memory is a map in order of
 * use with a limit on its size, and listeners hear when a market's stored hues change. It can be
 * read out as plain entries and filled again from them.
 */
import { dropOldest } from '../lib/boundedCache';
import { createListeners } from '../lib/listeners';
import { isRecord } from '../lib/record';
import { sideOf } from '../money/marketSides';

export type Hue = 'green' | 'red' | 'blue' | 'purple' | 'gray';

/** A neutral paint has the neutral colour whatever its hue. */
export type OutcomePaint = { hue: Hue; neutral?: true };

/**
 * The hues that can be handed out and remembered; green and gray come from rules alone.
 */
type PaletteHue = 'blue' | 'red' | 'purple';
type MarketHues = ReadonlyMap<string, PaletteHue>;
export type ColoredOutcome = { id?: string; name: string; probability?: number | null };

export const NEUTRAL_COLOR = '#858077';
/** Only the most likely outcomes are drawn, and only they get colours of their own. */
export const DRAWN_LINES = 3;

/**
 * The order matters: the first free hue is taken, so the likeliest outcome without a rule or a
 * memory tends to get blue.
 */
const PALETTE: readonly PaletteHue[] = ['blue', 'red', 'purple'];
const MAX_MARKETS = 500;

/**
 * 'Democratic' counts when it stands alone or before 'party', so a name such as 'Democratic
 * Republic' is not taken for the party.
 */
const DEMOCRATIC = /^(?:democrats?|democratic party)\b|^democratic$|\(d\)$/i;
const REPUBLICAN = /^(?:republicans?|republican party|gop)\b|\(r\)$/i;
const NO_ONE =
  /^(?:a tie|tie|tied|draw|others?|any other|someone else|neither|none|no one|nobody|no winner)\b/i;

export function partyHue(name: string): 'blue' | 'red' | null {
  const trimmed = name.trim();
  if (DEMOCRATIC.test(trimmed)) return 'blue';
  return REPUBLICAN.test(trimmed) ? 'red' : null;
}

export const isNoOne = (name: string) => NO_ONE.test(name.trim());

export const paintColor = (
  { hue, neutral }: OutcomePaint,
  palette: Readonly<Record<Hue, string>>,
) => (neutral ? NEUTRAL_COLOR : palette[hue]);

/**
 * An empty id gives way to the name, and lower case lets spellings of one outcome share a colour.
 */
const keyOf = ({ id, name }: ColoredOutcome) => (id || name).toLowerCase();

const isPaletteHue = (value: unknown): value is PaletteHue => PALETTE.some((hue) => hue === value);

/**
 * Order plays no part. A market not stored before differs from any map, even an empty one.
 */
const sameHues = (a: MarketHues | undefined, b: MarketHues) =>
  a?.size === b.size && [...b].every(([key, hue]) => a.get(key) === hue);

type Choice = { paints: OutcomePaint[]; chosen: Map<string, PaletteHue> | null };

/** `chosen` is what to remember: null when fixed rules coloured every drawn outcome. */
function choosePaints(outcomes: readonly ColoredOutcome[], remembered?: MarketHues): Choice {
  // All start gray, and an outcome that is not among the drawn ones keeps this paint unless a rule
  // below fixes it.
  const paints = outcomes.map(
    ({ name }): OutcomePaint => (isNoOne(name) ? { hue: 'gray', neutral: true } : { hue: 'gray' }),
  );
  // `at` remembers the place in the input, because paints go back in that order while colours are
  // chosen by probability. A missing probability ranks as 0, and equal ones keep their input
  // order.
  const ranked = outcomes
    .map((outcome, at) => ({
      outcome,
      at,
      party: partyHue(outcome.name),
      fixed: isNoOne(outcome.name),
    }))
    .sort((a, b) => (b.outcome.probability ?? 0) - (a.outcome.probability ?? 0));
  type Ranked = (typeof ranked)[number];
  const fix = (entry: Ranked, hue: Hue) => {
    entry.fixed = true;
    paints[entry.at] = { hue };
  };

  const [first, second] = ranked;
  const isYes = ({ outcome }: Ranked) => sideOf(outcome.name) === 'yes';
  // Applies when exactly one of the two leaders is a yes; the other becomes red whatever its name.
  if (first && second && isYes(first) !== isYes(second)) {
    for (const entry of [first, second]) fix(entry, isYes(entry) ? 'green' : 'red');
  }

  const drawn = ranked.slice(0, DRAWN_LINES);
  const used = new Set(drawn.filter(({ fixed }) => fixed).map(({ at }) => paints[at]?.hue));
  const free = drawn.filter(({ fixed }) => !fixed);
  const parties = free.flatMap(({ party }) => (party ? [party] : []));
  for (const entry of free) {
    const { party } = entry;
    // A party colour is fixed when a single free outcome has that party. With two of one party,
    // both go on to the choice below.
    if (!party || used.has(party) || parties.filter((each) => each === party).length > 1) continue;
    fix(entry, party);
    used.add(party);
  }

  const remaining = free.filter(({ fixed }) => !fixed);
  const chosen = new Map<string, PaletteHue>();
  const take = (entry: Ranked, hue: PaletteHue) => {
    fix(entry, hue);
    used.add(hue);
    chosen.set(keyOf(entry.outcome), hue);
  };
  // The hue of a party among the free outcomes is kept from those outside that party, even when
  // the party's own outcome has yet to choose.
  const allowed = ({ party }: Ranked) =>
    PALETTE.filter((hue) => !used.has(hue) && (hue === party || !parties.some((p) => p === hue)));
  // Purple belongs to neither party, so a party outcome can fall back on it without looking like
  // its rival.
  const isOpposite = (hue: PaletteHue, { party }: Ranked) =>
    party !== null && hue !== party && hue !== 'purple';

  // Remembered hues are given out before new ones. In a single pass a newcomer in the lead could
  // take blue from an outcome further down that already had it.
  for (const entry of remaining) {
    const hue = remembered?.get(keyOf(entry.outcome));
    if (hue && allowed(entry).includes(hue) && !isOpposite(hue, entry)) take(entry, hue);
  }
  for (const entry of remaining) {
    if (entry.fixed) continue;
    const hues = allowed(entry);
    // The rival's hue is the last resort: three Democrats get blue, purple and then red. If no hue
    // is allowed, the outcome stays gray and is not remembered.
    const hue = hues.find((each) => !isOpposite(each, entry)) ?? hues[0];
    if (hue) take(entry, hue);
  }
  // Null makes the caller leave an earlier memory untouched; a map replaces it, so outcomes no
  // longer drawn are forgotten.
  return { paints, chosen: remaining.length > 0 ? chosen : null };
}

/** Keeps the colour of an outcome while prices move, across screens and restarts. */
export function createOutcomeColors() {
  const changed = createListeners();
  /** By market, the least recently coloured first. */
  const memory = new Map<string, MarketHues>();

  function store(key: string, hues: MarketHues): void {
    // Setting a key that exists would keep its old place in the map; deleting it first moves it to
    // the end as the most recent.
    memory.delete(key);
    memory.set(key, hues);
  }

  return {
    outcomeColors({
      key,
      outcomes,
    }: {
      key?: string;
      outcomes: readonly ColoredOutcome[];
    }): OutcomePaint[] {
      // Without a key, or with an empty one, colours are still chosen but nothing is looked up or
      // stored.
      const market = key?.toLowerCase();
      const before = market ? memory.get(market) : undefined;
      const { paints, chosen } = choosePaints(outcomes, before);
      if (market && chosen) {
        store(market, chosen);
        dropOldest(memory, MAX_MARKETS);
        // Each call refreshes the market's place, but listeners hear of changed hues alone, so a
        // mere repaint causes no write.
        if (!sameHues(before, chosen)) changed.emit();
      }
      return paints;
    },
    rememberedOutcomeColors: () =>
      [...memory].map(([key, hues]): [string, Record<string, PaletteHue>] => [
        key,
        Object.fromEntries(hues),
      ]),
    /** Takes the contents of the saved file; colours chosen meanwhile are newer and win. */
    restoreOutcomeColors(saved: unknown): void {
      if (!Array.isArray(saved)) return;
      // Set aside and put back last, so the current entries replace saved ones of the same key and
      // count as more recent when the limit is applied. Listeners are not told of a restore.
      const newer = [...memory];
      memory.clear();
      for (const entry of saved) {
        if (!Array.isArray(entry)) continue;
        const [key, hues]: unknown[] = entry;
        if (typeof key !== 'string' || !(isRecord(hues) || Array.isArray(hues))) continue;
        // Hues outside the palette are dropped one by one, and the market stays even if none is
        // left.
        const kept = Object.entries(hues).flatMap(([outcome, hue]): [string, PaletteHue][] =>
          isPaletteHue(hue) ? [[outcome, hue]] : [],
        );
        memory.set(key, new Map(kept));
      }
      for (const [key, hues] of newer) store(key, hues);
      dropOldest(memory, MAX_MARKETS);
    },
    onOutcomeColorsChange: (listener: () => void) => changed.add(() => listener()),
    forgetOutcomeColors: () => memory.clear(),
  };
}

/**
 * One memory shared by all importers. The functions do not use `this`, so they can be taken out of
 * the object.
 */
export const {
  outcomeColors,
  rememberedOutcomeColors,
  restoreOutcomeColors,
  onOutcomeColorsChange,
  forgetOutcomeColors,
} = createOutcomeColors();
