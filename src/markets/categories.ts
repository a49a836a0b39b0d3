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

/** The first name of a category, as it is written. */
export const firstCategory = (category: string | null | undefined): string =>
  ((category ?? '').split(/[·>/]/, 1)[0] ?? '').trim().toLowerCase().replace(/\s+/g, ' ');

/** "Pop Culture > Music" is filed under "popculture". */
export const topCategory = (category: string | null | undefined): string =>
  firstCategory(category).replace(/[\s_-]+/g, '');

const COIN_CATEGORIES = ['crypto', 'cryptocurrency', 'bitcoin', 'ethereum', 'defi'];

/** Money and the economy look like crypto, but no coin stands for them. */
export const isAboutCoins = (category: string | null | undefined): boolean =>
  COIN_CATEGORIES.includes(topCategory(category));

export const marketArtworkCategory = (category: string | null | undefined): ArtworkCategory =>
  CATEGORY_OF.get(topCategory(category)) ?? 'unknown';
