/*
 * Registers the routes for markets, their notes and activity, games, events, series and fixtures
 * on the Fastify app. A handler finds its listing at the sandbox's current time, refuses with a
 * 404 if there is none, and hands it to the module that builds the answer. Lists are filtered
 * first, then sorted, then cut to a page or a limit.
 */
import type { FastifyInstance } from 'fastify';
import { callerOf, limitOf } from '../access';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { boardOf } from './board';
import { gameByKey, ladderById, listingById, listingBySlug, listingsAt } from './catalogue';
import { coinEndpoints } from './coinEndpoints';
import { activityOf, holdersOf } from './company';
import { detailOf } from './detail';
import { gamesAt } from './games';
import { isRange, marketHistory } from './histories';
import { LEAGUES } from './leagues';
import { discover, openListings, pageOf, search, sorted, sortOf } from './lists';
import { noteRecord, notesOf, sortNotes } from './notes';
import { pictureEndpoints } from './pictures';
import type { Listing } from './types';

type ById = { Params: { conditionId: string } };
/**
 * Each query parameter may be missing, which is why the handlers supply their own fallbacks.
 */
type Query<Names extends string> = { Querystring: Partial<Record<Names, string>> };

export function marketEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  pictureEndpoints(app, sandbox);
  coinEndpoints(app, sandbox);

  const found = (listing: Omit<Listing, 'inLists'> | null) => {
    if (!listing) throw new Refusal(404, 'MARKET_NOT_FOUND');
    return listing;
  };
  // Takes the id of a ladder as well as of a market. For a ladder, handlers that read only
  // `market` answer for its first rung.
  const named = ({ conditionId }: ById['Params']) => found(listingById(conditionId, sandbox.now()));

  // Fastify prefers a fixed path to one with a parameter, so "discover", "list" and "search" are
  // not taken for a condition id.
  app.get('/api/markets/discover', () => discover(sandbox));

  app.get<Query<'category' | 'tag' | 'series' | 'sort' | 'limit' | 'cursor'>>(
    '/api/markets/list',
    ({ query }) => {
      const same = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();
      // A series is matched as one more tag. With both given, a market needs both; with neither,
      // `every` on the empty list lets all through.
      const tags = [query.tag, query.series].filter((tag) => tag !== undefined);
      const chosen = openListings(sandbox).filter(
        ({ market }) =>
          (query.category === undefined || same(market.category, query.category)) &&
          tags.every((tag) => market.tags.some((each) => same(each, tag))),
      );
      const all = sorted(sandbox, chosen, sortOf(query.sort));
      return pageOf(all, limitOf(query.limit, 20), query.cursor);
    },
  );

  app.get<Query<'q' | 'limit' | 'cursor'>>('/api/markets/search', ({ query }) =>
    pageOf(search(sandbox, query.q ?? ''), limitOf(query.limit, 20), query.cursor),
  );

  app.get<{ Params: { slug: string } }>('/api/markets/by-slug/:slug', ({ params }) => {
    const market = detailOf(sandbox, found(listingBySlug(params.slug, sandbox.now())));
    return { conditionId: market.conditionId, slug: market.slug, market };
  });

  app.get<ById>('/api/markets/:conditionId', ({ params }) => detailOf(sandbox, named(params)));

  app.get<ById & Query<'range'>>('/api/markets/:conditionId/history', ({ params, query }) => {
    // The market is looked up before the range is checked, so an unknown id gives 404 even with a
    // bad range. The id as requested is passed along too, since a ladder's id is not that of the
    // rung found here.
    const { market } = named(params);
    const range = query.range ?? '1M';
    if (!isRange(range)) throw new Refusal(400, 'VALIDATION_FAILED');
    return marketHistory(sandbox, market, params.conditionId, range);
  });

  app.get<ById & Query<'limit'>>('/api/markets/:conditionId/holders', ({ params, query }) =>
    holdersOf(sandbox, named(params).market, limitOf(query.limit, 5)),
  );

  app.get<ById & Query<'limit'>>('/api/markets/:conditionId/activity', (request) =>
    activityOf(
      sandbox,
      named(request.params).market,
      limitOf(request.query.limit, 20),
      callerOf(request).userId,
    ),
  );

  app.get<ById & Query<'sort' | 'markets'>>('/api/markets/:conditionId/notes', (request) => {
    const { params, query } = request;
    // Called only for its refusal: the market in the path must exist. The ids in `markets` are not
    // checked this way.
    named(params);
    const others = (query.markets ?? '').split(',').filter(Boolean);
    // Lower-casing before the Set drops the same id in another spelling, whose notes would
    // otherwise appear twice: 0xAB with "0xab,0xCD" leaves 0xab and 0xcd.
    const ids = [...new Set([params.conditionId, ...others].map((id) => id.toLowerCase()))];
    const notes = sortNotes(
      ids.flatMap((id) => notesOf(sandbox, id)),
      query.sort,
    );
    const viewer = callerOf(request).userId;
    return { notes: notes.map((note) => noteRecord(sandbox, note, viewer)), markets: ids };
  });

  app.get<ById & Query<'limit'>>('/api/chat/:conditionId/messages', (request) => {
    named(request.params);
    const viewer = callerOf(request).userId;
    // Messages are the market's notes in a smaller shape. Sorting before the slice makes the limit
    // keep the newest.
    const notes = sortNotes(notesOf(sandbox, request.params.conditionId), 'newest');
    return {
      messages: notes.slice(0, limitOf(request.query.limit, 30)).map((note) => {
        const { post, author } = noteRecord(sandbox, note, viewer);
        return { id: post.id, author, body: post.body, createdAt: post.createdAt };
      }),
    };
  });

  app.get<{ Params: { gameKey: string } }>('/api/matches/:gameKey', ({ params }) => {
    const game = gameByKey(params.gameKey, sandbox.now());
    if (!game) throw new Refusal(404, 'MATCH_NOT_FOUND');
    return boardOf(sandbox, game);
  });

  app.get<{ Params: { eventId: string } }>('/api/market-events/:eventId', ({ params }) => {
    // An event's id is known only from a built detail, so ladders are tried one by one until a
    // detail carries the id. `inLists` is not asked for, so an event that has left the lists can
    // still be read.
    for (const { ladder } of listingsAt(sandbox.now())) {
      const rung = ladder?.rungs[0];
      if (!ladder || !rung) continue;
      const detail = detailOf(sandbox, { market: rung, ladder });
      if (detail.event?.id !== params.eventId) continue;
      const markets = ladderById(ladder.conditionId, sandbox.now())?.rungs ?? [];
      // Each rung is detailed without the ladder, as a market of its own.
      return { ...detail.event, markets: markets.map((market) => detailOf(sandbox, { market })) };
    }
    throw new Refusal(404, 'EVENT_NOT_FOUND');
  });

  app.get<Query<'limit'>>('/api/series', ({ query }) => ({
    series: LEAGUES.slice(0, limitOf(query.limit, 30)).map(({ id, label }) => ({
      id,
      title: label,
    })),
  }));

  // Games under way still count, as the test is on their end. The hyphen after the series makes
  // the whole league id match, not just the beginning of a longer one.
  app.get<Query<'limit' | 'series'>>('/api/fixtures', ({ query }) => ({
    fixtures: gamesAt(sandbox.now())
      .filter(
        ({ gameKey, endsAtMs }) =>
          endsAtMs > sandbox.now() && (!query.series || gameKey.startsWith(`${query.series}-`)),
      )
      .slice(0, limitOf(query.limit, 20))
      .map(({ gameKey, title, startsAtMs }) => ({ gameKey, title, startTimeMs: startsAtMs })),
  }));
}
