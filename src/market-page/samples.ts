/*
 * Holds fixed data for drawing the market page without a server. Small builders turn a name and a
 * chance into rows and cards, and three full views, for politics, crypto and sport, are the bases
 * from which the table of views spreads its variants. A variant states only what differs, so a
 * change to a base reaches each view that spreads it, directly or through another.
 */
import { murnAssets } from '../ui/murnAssets';
import { colors } from '../ui/theme';
import type { ActivityRow } from './activityRows';
import { DOTS, FACT_ICONS } from './hero/heroTables';
import type { MarketPageOutcome, MarketPageView } from './pageView';
import type { RelatedCard } from './relatedCards';
import type { SportLineRow } from './sports/sportLineRow';

/**
 * Builds a card with two answers from Yes's chance in percent; No takes the rest. `percent` runs
 * from 0 to 100 while `fill` runs from 0 to 1, so a chance of 62 gives Yes 62 with a fill of 0.62,
 * and No 38 with about 0.38. A chance above 100 would make No negative.
 */
const related = (key: string, title: string, thumb: number, chance: number): RelatedCard => ({
  key,
  title,
  category: 'Politics',
  meta: 'Politics',
  thumb,
  tvl: '$120k Liquidity',
  outcomes: [
    { name: 'Yes', percent: chance, fill: chance / 100, color: colors.success },
    { name: 'No', percent: 100 - chance, fill: 1 - chance / 100, color: colors.red400 },
  ],
});

/**
 * Writes one chance as the three texts of a row: 54 becomes "54%", "~54¢" for Yes and "~46¢" for
 * No. `more` is spread last, so it can add fields or replace these. No id is set here, and
 * rowPurchase treats a row with an id as a market to buy directly.
 */
const row = (
  name: string,
  chance: number,
  thumb: number,
  more?: Partial<MarketPageOutcome>,
): MarketPageOutcome => ({
  name,
  thumb,
  percent: `${chance}%`,
  yesPrice: `~${chance}¢`,
  noPrice: `~${100 - chance}¢`,
  ...more,
});

/** A row that is a market of its own. */
const rung = (name: string, chance: number, thumb: number) =>
  row(name, chance, thumb, { id: name });

/**
 * The base of the other views: crypto and sport spread it and keep its volume, facts, rules and
 * related cards. The resolved view finds its winning row by the name "Republicans", so renaming
 * that row here alone would leave no row marked as the winner.
 */
const politics: MarketPageView = {
  key: 'politics',
  kind: 'multi',
  category: 'Politics',
  title: 'Who will control the Senate?',
  volume: 'Vol $2.4M',
  thumb: murnAssets.marketPolitics,
  tradeable: true,
  statements: [
    { label: 'Republicans', percent: '54%', color: colors.red400, dot: DOTS.red },
    { label: 'Democrats', percent: '41%', color: colors.blue400, dot: DOTS.blue },
    { label: 'Split', percent: '5%', color: colors.textMid, dot: DOTS.gray },
  ],
  outcomes: [
    rung('Republicans', 54, murnAssets.mThumbRepublicans),
    rung('Democrats', 41, murnAssets.mThumbVoting),
    rung('Split', 5, murnAssets.mThumbSplit),
  ],
  facts: [
    { label: 'Total volume', value: '$2.4M' },
    { label: 'Resolves', value: 'Nov 3, 2026' },
  ],
  rules: {
    facts: [
      { label: 'Volume', value: '$2.4M', icon: FACT_ICONS.volume },
      { label: 'Traders', value: '1,204', icon: FACT_ICONS.traders },
      { label: 'Resolves', value: 'Nov 3, 2026', icon: FACT_ICONS.resolves },
      { label: 'Source', value: 'Official results', icon: FACT_ICONS.source },
    ],
    paragraphs: [
      'This market resolves by the {source} of every state.',
      'A tie that no vote breaks counts as a split.',
    ],
    source: 'official results',
  },
  related: [
    related('sample-house', 'Will the House change hands?', murnAssets.mThumbVoting, 62),
    related('sample-turnout', 'Will turnout pass 50%?', murnAssets.marketPolitics, 38),
  ],
};

/**
 * Each target is a rung with an id, hence a market of its own, and the chances need not add up to
 * 100: here 71 and 34 make 105. The threshold view spreads this one in turn and keeps its price
 * and thumb, but replaces the rungs with a Yes and a No row that name their `buySide`.
 */
const crypto: MarketPageView = {
  ...politics,
  key: 'crypto',
  category: 'Crypto',
  title: 'What price will Bitcoin hit this year?',
  thumb: murnAssets.mThumbBtc,
  price: { value: '$98,250.00', change: '1.2%' },
  statements: [
    { label: '$100k', percent: '71%', color: colors.blue400, dot: DOTS.blue },
    { label: '$120k', percent: '34%', color: colors.red400, dot: DOTS.red },
  ],
  outcomes: [rung('$100k', 71, murnAssets.mThumbBtc), rung('$120k', 34, murnAssets.mThumbBtc)],
};

/**
 * The score, period and clock are written by hand and repeated in the sample lines: 94 to 88 is
 * the "Ahead by 6" there, with the same 6:12 left. `leading` is not worked out from the scores
 * either, so a changed score needs all of these changed with it.
 */
const sport: MarketPageView = {
  ...politics,
  key: 'sport',
  kind: 'sport',
  category: 'Sports',
  title: 'GSW vs LAL',
  thumb: murnAssets.mThumbLakers,
  sport: {
    category: 'Sports',
    title: 'GSW vs LAL',
    live: true,
    away: {
      abbr: 'GSW',
      score: '88',
      record: '32–20',
      asset: murnAssets.mTeamGsw,
      leading: false,
    },
    home: { abbr: 'LAL', score: '94', record: '35–17', asset: murnAssets.mTeamLal, leading: true },
    period: 'Q4',
    clock: '6:12',
    statLines: ['Gamelines', 'Points', 'Assists', 'Rebounds'],
  },
  statements: [
    { label: 'LAL', percent: '63%', color: colors.outcomePurple, dot: DOTS.gray },
    { label: 'GSW', percent: '37%', color: colors.blue400, dot: DOTS.blue },
  ],
  outcomes: [row('LAL', 63, murnAssets.mTeamLal), row('GSW', 37, murnAssets.mTeamGsw)],
};

/** Views to look at the page's design with; an address that names one shows it. */
export const MARKETS: Readonly<Record<string, MarketPageView>> = {
  politics,
  resolved: {
    ...politics,
    key: 'resolved',
    status: 'resolved',
    tradeable: false,
    winner: 'Republicans',
    outcomes: politics.outcomes.map((outcome) => ({
      ...outcome,
      status: 'resolved',
      winner: outcome.name === 'Republicans',
    })),
  },
  position: { ...politics, key: 'position' },
  crypto,
  threshold: {
    ...crypto,
    key: 'threshold',
    kind: 'binary',
    title: 'Will Bitcoin be above $100k on Friday?',
    statements: [
      { label: 'Yes', percent: '46%', color: colors.success, dot: DOTS.blue },
      { label: 'No', percent: '54%', color: colors.red400, dot: DOTS.red },
    ],
    outcomes: [
      row('Yes', 46, murnAssets.mThumbBtc, { buySide: 'yes' }),
      row('No', 54, murnAssets.mThumbBtc, { buySide: 'no' }),
    ],
  },
  sport,
  'sport-position': { ...sport, key: 'sport-position' },
  rules: { ...politics, key: 'rules' },
};

/** Lines of the sample game. */
export const GAMELINES: readonly SportLineRow[] = [
  {
    title: 'Will the Lakers win?',
    context: 'Ahead 94–88 · 6:12 left',
    percent: '63%',
    volume: '$84k Vol',
    yesPrice: '~63¢',
    noPrice: '~37¢',
  },
  {
    title: 'Will the Lakers win by 8 or more?',
    context: 'Ahead by 6 · 6:12 left',
    percent: '38%',
    volume: '$31k Vol',
    yesPrice: '~38¢',
    noPrice: '~62¢',
  },
  {
    title: 'Will the Warriors score 110?',
    context: '88 points · 6:12 left',
    percent: '24%',
    volume: '$12k Vol',
    yesPrice: '~24¢',
    noPrice: '~76¢',
  },
];

/** Trades to look at the list's design with. */
export const ACTIVITY: readonly ActivityRow[] = [
  {
    actor: 'northwind',
    pnl: '+$182',
    verb: 'Bought',
    side: 'Yes',
    outcome: 'Rain in Lisbon',
    detail: '120 sh · 46¢',
    age: '2m ago',
  },
  {
    actor: 'paperlamp',
    pnl: '-$24',
    verb: 'Bought',
    side: 'No',
    outcome: 'Rain in Lisbon',
    detail: '80 sh · 55¢',
    age: '11m ago',
  },
  {
    actor: 'northwind',
    pnl: '+$182',
    verb: 'Sold',
    side: 'Yes',
    outcome: 'Rain in Lisbon',
    detail: '40 sh · 47¢',
    age: '1h ago',
  },
];
