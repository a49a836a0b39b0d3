/*
 * Checks that the words on a buy button, its price and the purchase it opens belong to the same
 * side, across several ways of drawing a market. Each entry of KINDS turns a market into a list of
 * offers, and `listings` varies the order in which the market gives its sides. The test runs every
 * pairing with live prices from quotes and from a single trade, both with nothing held and with
 * either side held.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import type { ReactTestInstance } from 'react-test-renderer';
import { ownTradeOutcomes } from '../live/quotes';
import { testHolding } from '../markets/testHolding';
import { readMarketDetail } from '../server/records/markets';
import { bothSidesCard, sideBuyRoute } from './bothSidesCard';
import { tradedNames } from './LivePrices';
import { OutcomeBuyRow } from './OutcomeBuyRow';
import { pageViewOf, rowSideNames } from './pageView';
import { heldOnLine, rowState } from './positions/heldSides';
import { type LiveLines, withLivePrices } from './sports/liveLines';
import { cardToLine } from './sports/sportLineRow';
import { lineBuyRoute, liveLine } from './sports/sportsCards';
import { type BuyRoute, rowBuyRoute } from './tradeRoutes';

type Names = readonly [first: string, second: string];
/** What a button says, what it costs there, and what it opens. */
type Offer = { words: string; price?: string; route?: BuyRoute | null };
type Shown = {
  /** As the market lists them; trades count the first of `names` as the first. */
  outcomes: { id: string; name: string }[];
  names: Names;
  live: LiveLines;
  held: string | null;
};

/**
 * Different digits give different ids: "a" is the market of the page, "b" a rung within it.
 */
const id = (digit: string) => `0x${digit.repeat(64)}`;
const actions = { sell: () => {}, ask: () => {}, reasonText: String };
/**
 * The given fields are spread last, so a case can replace the question or the status.
 */
const detailOf = (market: object) =>
  readMarketDetail(id('a'))({ question: 'Bitcoin above $5?', status: 'open', ...market });
const sideOfRoute = (route: Offer['route']) => route?.params.side;

/**
 * Joins nested text in order, so words and price read as one string even when they stand in
 * separate elements.
 */
const textOf = (node: ReactTestInstance | string): string =>
  typeof node === 'string' ? node : node.children.map(textOf).join('');

/** The buttons of the page's rows, or of the one that is held. */
function rowOffers(market: object, { live, held }: Shown): Offer[] {
  const view = withLivePrices(pageViewOf(detailOf(market)), live);
  // A rung is held under its own id; a row without an id belongs to the market of the page.
  const conditionId = view.outcomes[0]?.id ?? id('a');
  const holding = testHolding({ kalshi: 3 }, { conditionId, outcome: held });
  return view.outcomes.flatMap((row) => {
    const offers: Offer[] = [];
    let route: BuyRoute | null = null;
    const { owned, ...state } = rowState(row, {
      ...actions,
      holdings: held ? [holding] : [],
      // A press only records the route that it would open, to be stored with the offer after the
      // press.
      buy: (bought, side) => {
        route = rowBuyRoute(view, bought, side);
      },
      priceUnavailable: false,
    });
    if (held && !owned) return [];
    const sideNames = rowSideNames(row);
    render(<OutcomeBuyRow name={row.name} sideNames={sideNames} owned={owned} {...state} />);
    for (const button of screen.getAllByRole('button')) {
      // "Buy Yes ~71¢" splits into "Yes" and "~71¢", while "Buy more ~71¢" leaves the words empty.
      // Text of another form yields no price, and its button is passed over.
      const [, words, price] = /^Buy (?:more ?)?(.*?) ?(~\d+¢)$/.exec(textOf(button)) ?? [];
      if (!price) continue;
      fireEvent.press(button);
      const other = view.outcomes.find(({ name }) => name !== row.name)?.name ?? '';
      // With Ajax against PSV, "Yes" on Ajax's row means Ajax and "No" means PSV. This reading is
      // left aside for a row with an id, and where an outcome itself bears the button's word.
      const answer = { Yes: row.name, No: other, '': row.name }[words ?? ''];
      const isAnswer = !row.id && answer && !view.outcomes.some(({ name }) => name === words);
      // What is held is bought more of by its price alone.
      offers.push({ words: held ?? (isAnswer ? answer : words) ?? '', price, route });
    }
    screen.unmount();
    return offers;
  });
}

/**
 * Makes one rung whose sides are told either by `sides`, in listed order, or by a verified match
 * at a venue. The match names "kalshi-outcome" only when the first side is held, and
 * "kalshi-other" otherwise, also when nothing is held.
 */
const rungOf = ({ outcomes, names, held }: Shown, tells: 'sides' | 'listing') => ({
  id: id('b'),
  name: 'Final',
  ...(tells === 'sides' && { sides: outcomes.map(({ name }) => name) }),
  ...(tells === 'listing' && {
    matchStatus: 'verified',
    matchedMarkets: [
      {
        venue: 'kalshi',
        venueMarketId: 'kalshi-market',
        venueMarketOutcomeIds: [held === names[0] ? 'kalshi-outcome' : 'kalshi-other'],
      },
    ],
  }),
});

const KINDS: Record<string, (shown: Shown) => Offer[]> = {
  'a market': (shown) => rowOffers({ kind: 'binary', outcomes: shown.outcomes }, shown),
  'two answers': (shown) => rowOffers({ kind: 'multi', outcomes: shown.outcomes }, shown),
  'a rung that names its sides': (shown) =>
    rowOffers({ kind: 'multi', outcomes: [rungOf(shown, 'sides')] }, shown),
  'a rung that a venue lists': (shown) =>
    rowOffers({ kind: 'multi', outcomes: [rungOf(shown, 'listing')] }, shown),
  'a coin’s market': ({ outcomes, live, held }) => {
    const view = withLivePrices(pageViewOf(detailOf({ kind: 'binary', outcomes })), live);
    const position = held ? testHolding({ kalshi: 3 }, { outcome: held }) : null;
    const card = bothSidesCard(view, position, () => true);
    // No card means no offers, which fails the comparison, since at least one offer is expected.
    if (!card) return [];
    return (card.held ? [card.held.side] : (['yes', 'no'] as const)).map((side) => ({
      words: card.held?.name ?? card[side].name,
      price: card[side].price,
      route: sideBuyRoute(view, card, side),
    }));
  },
  'a game’s line': ({ outcomes, live, held }) => {
    const market = detailOf({ kind: 'game', outcomes });
    const line = liveLine(cardToLine(market, 'Winner'), live);
    const holding = testHolding({ kalshi: 3 }, { conditionId: id('a'), outcome: held });
    const mark = heldOnLine(line, held ? [holding] : [], actions);
    // A mark on one side narrows the offers to it; no mark, or a mark on both, leaves the two
    // sides.
    const sides = mark && mark.side !== 'both' ? [mark.side] : (['yes', 'no'] as const);
    return sides.map((side) => ({
      words: side === 'yes' ? line.yesLabel : line.noLabel,
      price: side === 'yes' ? line.yesPrice : line.noPrice,
      route: lineBuyRoute(market, line, side),
    })) as Offer[];
  },
};

/**
 * The first name is the "yes" side whatever it says, which is why Over and Under stand here in
 * both orders.
 */
const NAMES: Names[] = [
  ['Yes', 'No'],
  ['Up', 'Down'],
  ['Over 2.5', 'Under 2.5'],
  ['Under 2.5', 'Over 2.5'],
  ['Ajax', 'PSV'],
];

/** The orders in which a market may list its sides so that one can still tell them. */
function listings(kind: string, names: Names) {
  const listed = names.map((name, at) => ({ id: String(at), name, probability: 0.5 }));
  const reversed = [...listed].reverse();
  const isWord = names[0] === 'Yes' || names[0] === 'Up';
  if (isWord) return [listed, reversed];
  // Reversed, the second name leads but carries outcomeIndex 1. Names like Ajax and PSV do not
  // tell their own order, so they are reversed only with an index.
  const indexed = reversed.map((outcome) => ({ ...outcome, outcomeIndex: Number(outcome.id) }));
  return kind.startsWith('a rung') ? [listed] : [listed, indexed];
}

test.each(
  Object.entries(KINDS).flatMap(([kind, offersOf]) =>
    NAMES.map((names) => [kind, names, offersOf] as const),
  ),
)('%s with %j: words, price and purchase are of one side', (kind, names, offersOf) => {
  for (const outcomes of listings(kind, names)) {
    const quotes = outcomes.map(({ name }) => ({ name, price: name === names[0] ? 0.71 : 0.29 }));
    // The trade is of the second side, yet its 0.71 is expected as the first side's price, which
    // leaves 29¢ for the second.
    const trade = { ts: 1, probability: 0.71, outcome: names[1], outcomeIndex: 1 };
    const ownNames = kind.startsWith('a rung') ? [] : tradedNames(detailOf({ outcomes }));
    for (const source of [quotes, ownTradeOutcomes(trade, ownNames)]) {
      const live = { quotes: () => source, freshBookQuotes: () => undefined };
      for (const held of [null, ...names]) {
        const shown = { outcomes, names, held, live: { ...live, decidedWinner: () => null } };
        const offers = offersOf(shown).map(({ words, price, route }) => {
          // A button may say a plain "Yes" where the names are others; it then counts as the first
          // side.
          const isFirst = words === names[0] || (words === 'Yes' && !names.includes(words));
          return [isFirst ? names[0] : names[1], price, sideOfRoute(route)];
        });
        const [first, second] = [
          [names[0], '~71¢', 'yes'],
          [names[1], '~29¢', 'no'],
        ];
        // Two rows can offer the same side, and equal offers merge in the set. A side shown with
        // two prices or routes stays as an extra entry and fails the test.
        const told = new Set(offers.map((offer) => JSON.stringify(offer)));
        const expected = [first, second].filter((offer) => !held || offer[0] === held);
        expect([...told].sort()).toEqual(expected.map((offer) => JSON.stringify(offer)).sort());
      }
    }
  }
});
