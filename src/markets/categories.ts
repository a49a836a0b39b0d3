export type ArtworkCategory =
  'sports' | 'politics' | 'crypto' | 'culture' | 'technology' | 'unknown';

const CATEGORY_WORDS: [ArtworkCategory, string][] = [
  ['sports', 'sport sports esports football soccer basketball baseball tennis hockey nba nfl'],
  ['politics', 'politics political election elections geopolitics world news'],
  [
    'crypto',
    'crypto cryptocurrency bitcoin ethereum defi finance financial economy economics business stocks',
  ],
  [
    'culture',
    'culture popculture entertainment celebrity celebrities celebs movies film music memes',
  ],
  ['technology', 'technology tech science ai artificialintelligence'],
];

const CATEGORY_OF = new Map(
  CATEGORY_WORDS.flatMap(([category, words]) =>
    words.split(' ').map((word) => [word, category] as const),
  ),
);

/** "Pop Culture > Music" is filed under "pop culture". */
export const topCategory = (category: string | null | undefined): string =>
  ((category ?? '').split(/[·>/]/, 1)[0] ?? '').trim().toLowerCase().replace(/\s+/g, ' ');

/** However it is written: "Pop Culture", "pop-culture" and "PopCulture" are one. */
const topWord = (category: string | null | undefined): string =>
  topCategory(category).replace(/[\s_-]+/g, '');

const COIN_CATEGORIES = ['crypto', 'cryptocurrency', 'bitcoin', 'ethereum', 'defi'];

/** Money and the economy look like crypto, but no coin stands for them. */
export const isAboutCoins = (category: string | null | undefined): boolean =>
  COIN_CATEGORIES.includes(topWord(category));

export const marketArtworkCategory = (category: string | null | undefined): ArtworkCategory =>
  CATEGORY_OF.get(topWord(category)) ?? 'unknown';
