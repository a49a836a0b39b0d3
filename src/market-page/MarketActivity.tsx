/*
 * Reads the latest trades of a market, or of several rungs of a ladder, and shows them as a feed.
 * The hook picks the targets, runs the reading while the section is open and keeps earlier rows;
 * its result is the component's props. The component adds outcome legends from the current view
 * and decides between the feed and a failure notice.
 */
import { useEffect, useMemo } from 'react';
import { getMarketActivity } from '../server/endpoints/markets';
import { Notice } from '../ui/Notice';
import { createReading } from '../ui/reading';
import { useHeldWhile } from '../ui/useHeldWhile';
import { useReading } from '../ui/useReading';
import { ActivityFeed } from './ActivityFeed';
import { type ActivityTarget, activityLegendFor, readActivity } from './activityRows';
import { ladderRowsOf } from './marketClass';
import { usePage } from './page';
import { FIRST_ROWS } from './pageView';

/**
 * Asked of each target separately, so a ladder's shown rungs can each bring up to this many.
 */
const LISTED = 20;

/**
 * The request itself ignores openedAt; it is there to set the input of one opening apart from the
 * next.
 */
type Wanted = { targets: readonly ActivityTarget[]; title: string; openedAt: number };

const marketActivity = createReading(
  'market activity',
  ({ targets, title }: Wanted, signal) =>
    readActivity((id) => getMarketActivity(id, LISTED, signal), targets, title),
  { ofMoney: true },
);

/** Read whenever it is opened; until then, what was read last stays. */
export function useActivity(openedAt: number | null) {
  const { conditionId, view, expanded, reloads } = usePage();
  const rungs = ladderRowsOf(view);
  // An undefined end makes slice return all rungs, so expanding the ladder widens what is read.
  const shown = rungs.slice(0, expanded ? undefined : FIRST_ROWS);
  const own = conditionId ? [{ conditionId, rowName: '' }] : [];
  // A single rung isn't treated as a ladder: the page's own market is read, with no row name.
  const targets =
    rungs.length > 1 ? shown.map(({ id, name }) => ({ conditionId: id, rowName: name })) : own;
  // Null asks for nothing, which covers both a closed section and a page without targets.
  const { value, waiting, busy, error, again } = useReading(
    marketActivity,
    openedAt !== null && targets.length > 0 ? { targets, title: view.title, openedAt } : null,
  );
  const rows = useHeldWhile(value === undefined, value);
  // The count is 0 until the first reload, and the check keeps mounting from causing a second
  // read.
  useEffect(() => {
    if (reloads > 0) again();
  }, [reloads, again]);
  return { rows, loading: waiting || busy, failed: error !== undefined, again };
}

/**
 * One shared array, so that its identity can mean "nothing read yet", unlike an empty list that
 * was read.
 */
const NO_ROWS: never[] = [];

export function MarketActivity({
  rows = NO_ROWS,
  loading,
  failed,
  again,
}: ReturnType<typeof useActivity>) {
  const { statements } = usePage().view;
  const items = useMemo(
    () =>
      rows.map((row) =>
        row.named ? { ...row, named: activityLegendFor(statements, row.outcome) } : row,
      ),
    [rows, statements],
  );
  // A failure takes over only when there are no earlier rows; otherwise those stay on screen
  // without a notice.
  if (failed && !loading && rows === NO_ROWS) {
    return (
      <Notice
        urgent
        title="Couldn’t load the latest trades."
        action={{ label: 'Try again', onPress: again }}
      />
    );
  }
  return <ActivityFeed items={items} loading={loading} />;
}
