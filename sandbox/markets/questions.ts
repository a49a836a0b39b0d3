/*
 * Turns a shelf's topics into listings, one for each term that the topic's cadence gives at a
 * moment. Nothing is stored: the slug made from title and end day seeds the draw that fixes the
 * outcome, so the same topic and term come out the same on a later call. A topic with a single
 * chance becomes one Yes/No market, a topic with answers a ladder of such markets. The strike
 * questions wrap their own rungs through ladderListing too.
 */
import { dated, HOUR, type Term, termsOf } from './calendar';
import { settling, sharing, wandering } from './chance';
import { conditionIdOf, slugOf } from './ids';
import { drawn, seedOf } from './random';
import type { Shelf, Topic } from './topics';
import type { Ladder, Listing, Market } from './types';

const SLOW_MS = 45 * 24 * HOUR;

export const questionsOf = (shelf: Shelf, now: number): Listing[] =>
  shelf.topics.flatMap((topic) =>
    termsOf(topic.cadence, now).map((term) => ({
      ...ask(shelf, topic, term),
      inLists: term.newest,
    })),
  );

function ask(shelf: Shelf, topic: Topic, term: Term): Omit<Listing, 'inLists'> {
  const title = dated(topic.title, term.endsAtMs);
  const day = new Date(term.endsAtMs).toISOString().slice(0, 10);
  // Titles without a date, such as one about this week, read the same in each term; the day keeps
  // their slugs, ids and draws apart.
  const slug = `${slugOf(title)}-${day}`;
  const lastsMs = (term.endsAtMs - term.opensAtMs) * 0.04;
  const luck = drawn(seedOf(slug), 1);
  const market = (
    own: Pick<Market, 'slug' | 'question' | 'chanceAt' | 'turnoverUsd' | 'lineName'>,
    won: boolean,
  ): Market => ({
    ...own,
    conditionId: conditionIdOf(own.slug),
    names: ['Yes', 'No'],
    category: shelf.category,
    tags: [shelf.category, ...(topic.tags ?? [])],
    art: { emoji: topic.emoji, tint: shelf.tint },
    kind: 'binary',
    opensAtMs: term.opensAtMs,
    closesAtMs: term.endsAtMs,
    settlesAtMs: term.endsAtMs + (topic.trouble ? SLOW_MS : HOUR),
    disputed: topic.trouble === 'disputed',
    leftOut: topic.leftOut,
    winner: () => (won ? 0 : 1),
    venues: topic.venues ?? ['polymarket'],
    source: topic.source ?? null,
    rules: topic.rules ?? rulesOf(own.question, term.endsAtMs, topic.source),
  });

  if ('chance' in topic) {
    const won = luck < topic.chance;
    return {
      market: market(
        {
          slug,
          question: title,
          turnoverUsd: topic.turnover,
          chanceAt: settling(wandering(slug, topic.chance), won, term.endsAtMs, lastsMs),
        },
        won,
      ),
    };
  }

  const exclusive = topic.exclusive !== false;
  let below = 0;
  const answers = topic.answers.map(([name, chance], index) => {
    const from = below;
    below += chance;
    // An exclusive answer wins when the draw falls in its band: chances 0.71 and 0.24 cover 0 to
    // 0.71 and 0.71 to 0.95, so 0.8 picks the second. Otherwise the one draw is held against each
    // chance, which keeps thresholds consistent: 0.5 makes 0.91 and 0.66 come true, but not 0.34.
    const won = exclusive ? luck >= from && luck < below : luck < chance;
    // A repeated name gets its index as a suffix, because two rungs with one slug would also share
    // an id.
    const isSecond = topic.answers.findIndex(([other]) => other === name) < index;
    const subject = `${slug}-${slugOf(name)}${isSecond ? `-${index}` : ''}`;
    return { name, chance, won, subject };
  });
  const chances = exclusive
    ? sharing(answers, term.endsAtMs, lastsMs)
    : answers.map(({ chance, won }) =>
        settling(wandering(slug, chance), won, term.endsAtMs, lastsMs),
      );
  // Adding 0.05 to each chance leaves unlikely answers some turnover, and the divisor keeps the
  // sum of the rungs at topic.turnover: with four answers that add up to 1, a chance of 0.02 gets
  // 0.07 / 1.2, about 5.8%.
  const total = answers.reduce((sum, { chance }) => sum + chance, 0);
  const rungs = answers.map(({ name, chance, won, subject }, index) =>
    market(
      {
        slug: subject,
        question: `${title.replace(/\?$/, '')}: ${name}`,
        lineName: name,
        turnoverUsd: (topic.turnover * (chance + 0.05)) / (total + 0.05 * answers.length),
        chanceAt: chances[index] ?? (() => chance),
      },
      won,
    ),
  );
  return ladderListing({ slug, title, exclusive, rungs });
}

export function ladderListing(ladder: Omit<Ladder, 'conditionId'>): Omit<Listing, 'inLists'> {
  const [market] = ladder.rungs;
  if (!market) throw new RangeError(`${ladder.title} has no answers`);
  return { market, ladder: { ...ladder, conditionId: conditionIdOf(ladder.slug) } };
}

function rulesOf(question: string, endsAtMs: number, source = 'credible reporting'): string {
  const day = dated('{date}, {year}', endsAtMs);
  return [
    `“${question}” resolves to “Yes” if this is the case by ${day}, 11:59 PM UTC, and to “No” otherwise.`,
    `The result is taken from ${source}. If it is not clear within seven days, a consensus of reports decides.`,
  ].join('\n\n');
}
