/*
 * Decides from a market's titles, slugs, category and tags whether it is a crypto up-or-down round
 * or touches war, violence or disease, and takes such markets out of lists on iOS. The topic
 * checks keep no state and accept unchecked values; createMarketHiding adds the platform and a set
 * of condition ids. Filtering a list fills that set, so a later question by condition id can be
 * answered only for markets that were filtered out or remembered by hand before. The exports at
 * the end share one such set.
 */
import { fieldsOf, isRecord, type UnknownRecord } from '../lib/record';
import { appInfo } from '../platform/appInfo';

export const HIDDEN_MARKET_CODE = 'MARKET_HIDDEN_ON_IOS';
export const HIDDEN_MARKET_MESSAGE = 'This market is not available on iPhone.';

/** Prices, picks and colours are kept by outcome id, so an unclean id would mix two outcomes up. */
export function hasUniqueMarketOutcomeIds(outcomes: unknown): boolean {
  if (!Array.isArray(outcomes)) return false;
  // A value that is no record becomes null but keeps its place in the count, so one bad entry
  // makes the sizes differ: { id: 'a' } and null give 1 distinct id against 2 and the list is
  // refused.
  const ids = outcomes.map((outcome: unknown) => (isRecord(outcome) ? outcome.id : null));
  const clean = ids.filter((id) => typeof id === 'string' && id !== '' && id === id.trim());
  const distinct = new Set(clean.map((id) => String(id).toLowerCase()));
  return distinct.size === ids.length;
}

export function normalizeMarketOutcomeLabels<Outcome extends { name: string }>(
  outcomes: Outcome[],
): Outcome[] {
  // With nothing to repair the same array comes back, so a comparison by reference sees no change.
  if (outcomes.every(({ name }) => typeof name === 'string')) return outcomes;
  return outcomes.map((outcome) =>
    typeof outcome.name === 'string' ? outcome : { ...outcome, name: '—' },
  );
}

const COINS =
  'bitcoin|btc|ethereum|ether|eth|solana|sol|xrp|ripple|dogecoin|doge|bnb|binance coin|cardano|avalanche|avax|litecoin|ltc|chainlink|polkadot|hyperliquid|tron|toncoin|shiba inu|stellar|monero|bitcoin cash|polygon|sui|pepe';
/**
 * Slugs join words with hyphens, so 'binance coin' has to become 'binance-coin'. The added short
 * names count only in slugs: 'hype' in a question is an ordinary word and must not read as a coin.
 */
const SLUG_COINS = `${COINS.replaceAll(' ', '-')}|hype|trx|shib|xlm|xmr|bch|matic|ada`;

/**
 * The word boundaries keep 'sol' from matching inside 'solar'.
 */
const COIN = new RegExp(`\\b(?:${COINS})\\b`, 'i');
const UP_OR_DOWN = /\bup\s*(?:or|\/)\s*down\b/i;
/**
 * Two shapes match: a known coin at the very start, as in 'btc-updown-15m-1760000000', or any name
 * followed by a length of time, as in 'foo-updown-5m-17'.
 */
const ROUND_SLUG = new RegExp(
  `^(?:${SLUG_COINS})-(?:updown|up-or-down)(?:-|$)|-updown-\\d+[mhd](?:-|$)`,
  'i',
);
const ROUND_TAG = /^(?:up[ -]*or[ -]*down|up-?down|finance updown)$/i;
const CRYPTO_TAG =
  /^(?:crypto|crypto prices|cryptocurrency|bitcoin|ethereum|solana|xrp|dogecoin|btc|eth|sol)$/i;

/**
 * These phrases are cut out before RESTRICTED looks at the text; without that, 'trade war with
 * china' would match its 'war with'. The g flag cuts out all of them in one replace. Used with
 * test() instead, the flag would carry a position from one call to the next.
 */
const HARMLESS =
  /\b(?:star wars|clone wars|(?:trade|price|culture|bidding|turf|tariff|console|streaming|chip|currency) wars?|gears of war|war machine|modern warfare|counter ?strike|strike rates?|strike prices?|strikeouts?|strikes? out|three strikes|hunger strikes?|labou?r strikes?)\b/g;

/**
 * Both fragments are wrapped in their own group, so they can be put into a longer pattern without
 * their alternatives spilling over.
 */
const PLACE =
  '(?:israel|israelis?|iran|iranians?|russia|russians?|ukraine|ukrainians?|kyiv|kiev|moscow|gaza|hamas|hezbollah|lebanon|lebanese|syria|syrians?|yemen|yemeni|houthis?|taiwan|china|chinese|north korean?|venezuela|venezuelan|colombia|colombian|cuba|cuban|iraq|iraqi|afghanistan|somalia|sudan|libya|myanmar|nato|cartels?|isis|al qaeda|taliban)';
const ATTACK =
  '(?:strikes?|struck|attack(?:s|ed)?|bomb(?:s|ed)?|nuke[sd]?|invade[sd]?|(?:re)?capture[sd]?|retakes?|seize[sd]?)';

/**
 * Matched against text that plain() has prepared, so entries must be lower-case with single spaces
 * and no hyphens: 'covid-19' arrives as 'covid 19'. The gap of up to 30 characters between a place
 * and an attack excludes ?, . and !, which keeps the two within one sentence: 'russia strike kyiv'
 * matches with a gap of one space.
 */
const RESTRICTED = new RegExp(
  `\\b(?:${[
    '(?:world|civil|nuclear|proxy) war',
    'wars? (?:in|on|with|against|between)',
    'declar\\w* war',
    'war crimes?|warfare|genocide|ethnic cleansing',
    'invade[sd]?|invading|invasion',
    'air ?strikes?|(?:drone|missile) strikes?|missiles?|shelling|bombings?|warships?|warplanes?|fighter jets?',
    'cease ?fire|truce|armistice',
    'peace (?:deal|agreement|treaty|talks|plan|summit|negotiations?)',
    'military (?:action|strikes?|operation|offensive|conflict|clash|attack|invasion|intervention|escalation|confrontation|force|aggression|campaign)',
    'troops|hostages?|coup',
    'blockade|centcom|aircraft carriers?|hormuz|bab el mandeb|airspace (?:closure|closed|closes?)',
    `under ${PLACE} (?:control|occupation|rule)`,
    `(?:usa?|nato|${PLACE}) x ${PLACE}|us iran`,
    `${PLACE}\\b[^?.!]{0,30}\\b${ATTACK}`,
    `${ATTACK} (?:(?:on|against|in) )?(?:the )?${PLACE}`,
    'terrorism|terrorists?|terror(?:ist)? (?:attacks?|plots?|threats?|cells?|groups?)',
    '(?:mass|school|public|church|synagogue|mosque) shootings?',
    '(?:military|armed|chemical|biological|nuclear|missile|rocket|drone|suicide|bomb|retaliatory|lone wolf|vehicle) attacks?|mass casualt\\w*',
    'assassinat\\w*|murder(?:ed)?|killed',
    'death (?:toll|count)|fatality|fatalities|casualty|casualties',
    'die (?:before|by|within|this year|next year|in (?:19|20)\\d\\d)',
    'pandemic|epidemic|outbreaks?|virus|quarantine|lockdowns?|flu|influenza',
    'covid(?: ?19)?|coronavirus|sars|ebola|marburg|mpox|monkeypox|cholera|measles|polio|smallpox|(?:bird|avian) flu|avian influenza|h5n1|swine flu|hantavirus|zika|dengue|pheic',
    'health (?:emergency|crisis)',
  ].join('|')})\\b`,
);

/**
 * Compared with a whole part of a label, because a bare 'war' or 'gaza' does not match RESTRICTED.
 * Entries must be in the form plain() gives after trimming, or they are never found.
 */
const RESTRICTED_LABELS = new Set([
  'war',
  'wars',
  'conflict',
  'conflicts',
  'armed conflict',
  'terrorism',
  'terror',
  'ukraine war',
  'russia ukraine',
  'russia ukraine war',
  'israel gaza',
  'gaza',
  'hamas',
  'hezbollah',
  'pandemic',
  'epidemic',
  'outbreak',
  'outbreaks',
  'covid',
  'covid 19',
  'bird flu',
  'measles',
  'health emergency',
]);

/**
 * Hyphens turn into spaces before runs of spaces shrink, so ' - ' ends as one space. The ends are
 * not trimmed; a caller that compares whole strings has to do that.
 */
const plain = (text: string) => text.toLowerCase().replace(/[-_]+/g, ' ').replace(/\s+/g, ' ');

const isUpOrDownText = (text: string) => UP_OR_DOWN.test(text) && COIN.test(text);

const isRestrictedText = (text: string) => RESTRICTED.test(plain(text).replace(HARMLESS, ' '));

/**
 * 'Politics · Gaza' is split into two parts, and the second, trimmed to 'gaza', is in the set. The
 * phrase check then reads the label as a whole.
 */
const isRestrictedLabel = (label: string) =>
  label.split(/[·|/>]/).some((part) => RESTRICTED_LABELS.has(plain(part).trim())) ||
  isRestrictedText(label);

const textsOf = (values: unknown[]) =>
  values.filter((value): value is string => typeof value === 'string');

const eventOf = (market: UnknownRecord): UnknownRecord => fieldsOf(market.event);

const titlesOf = (market: UnknownRecord) =>
  textsOf([market.question, market.title, market.lineName, eventOf(market).title]);

const tagsOf = (market: UnknownRecord) => (Array.isArray(market.tags) ? textsOf(market.tags) : []);

/**
 * A round tag hides a market only together with a crypto tag, so 'Up or Down' alone is not enough.
 * Tags are trimmed first because both tag patterns are anchored at their ends.
 */
export function isCryptoRoundMarket(market: unknown): boolean {
  if (!isRecord(market)) return false;
  const tags = tagsOf(market).map((tag) => tag.trim());
  return (
    titlesOf(market).some(isUpOrDownText) ||
    textsOf([market.slug, eventOf(market).slug]).some((slug) => ROUND_SLUG.test(slug)) ||
    (tags.some((tag) => ROUND_TAG.test(tag)) && tags.some((tag) => CRYPTO_TAG.test(tag)))
  );
}

/**
 * Titles are searched for phrases only, while category and tags are also compared as whole labels:
 * a lone 'war' hides a market as a tag but not as a word in its question.
 */
export function isRestrictedTopicMarket(market: unknown): boolean {
  if (!isRecord(market)) return false;
  return (
    titlesOf(market).some(isRestrictedText) ||
    textsOf([market.category, ...tagsOf(market)]).some(isRestrictedLabel)
  );
}

export const isHiddenMarket = (market: unknown) =>
  isCryptoRoundMarket(market) || isRestrictedTopicMarket(market);

/**
 * The slug pattern needs the raw label with its hyphens: 'btc-updown' becomes 'btc updown' in
 * plain(), which the up-or-down pattern does not accept.
 */
export const isHiddenLabel = (label: unknown) =>
  typeof label === 'string' &&
  (isRestrictedLabel(label) || isUpOrDownText(plain(label)) || ROUND_SLUG.test(label.trim()));

export const isHiddenMarketError = (error: unknown) =>
  isRecord(error) && error.code === HIDDEN_MARKET_CODE;

/**
 * Each call has a set of its own, which only grows: nothing here removes an id.
 */
export function createMarketHiding({ platform }: { platform: string }) {
  const onIphone = platform === 'ios';
  const hidden = new Set<string>();

  function rememberHiddenCondition(conditionId: unknown): void {
    if (typeof conditionId === 'string' && conditionId) hidden.add(conditionId.toLowerCase());
  }

  /** Anything but a list passes as it is: server replies reach this unchecked. */
  function hideOnIos<List extends readonly unknown[] | undefined>(markets: List): List;
  function hideOnIos(markets: unknown): unknown {
    // Off iOS the list comes back as the same array, and nothing is remembered.
    if (!onIphone || !Array.isArray(markets)) return markets;
    return markets.filter((market: unknown) => {
      if (!isHiddenMarket(market)) return true;
      // The id is kept as the market leaves the list, so that it can still be recognised by
      // isHiddenCondition when the market itself is no longer at hand.
      if (isRecord(market)) rememberHiddenCondition(market.conditionId);
      return false;
    });
  }

  return {
    hideOnIos,
    rememberHiddenCondition,
    // Reads the set without asking for the platform. Lower-casing here must match the one done
    // when the id was added, or '0xA' would not be found as '0xa'.
    isHiddenCondition: (conditionId: unknown) =>
      typeof conditionId === 'string' && hidden.has(conditionId.toLowerCase()),
    upDownHiddenOnIos: () => onIphone,
    // Judges the market directly and, unlike hideOnIos, adds nothing to the set.
    isHiddenOnIos: (market: unknown) => onIphone && isHiddenMarket(market),
    isHiddenLabelOnIos: (label: unknown) => onIphone && isHiddenLabel(label),
  };
}

/**
 * The functions can be taken out of the object because they work on closed-over variables and not
 * on this.
 */
export const {
  hideOnIos,
  rememberHiddenCondition,
  isHiddenCondition,
  upDownHiddenOnIos,
  isHiddenOnIos,
  isHiddenLabelOnIos,
} = createMarketHiding(appInfo);
