import { useEffect, useState } from 'react';
import { isRecord } from '../lib/record';
import { sameText } from '../lib/sameText';
import { someTimeWithin } from '../lib/someTimeWithin';
import { chance } from '../platform/chance';
import { liveFeed } from './feed';
import { leaveLater } from './feedClient';
import { boundedLiveConditionIds } from './ids';

/** The winning outcome's name by condition id in lower case. */
export type MarketResults = ReadonlyMap<string, string>;

const NONE: MarketResults = new Map();
const READ_AGAIN_MS = 30_000;
/** The result reaches everybody who looks at the same moment. */
const SPREAD_MS = 10_000;

/** Results as the oracle told them while somebody looked; the server's records come later. */
export function useMarketResults(
  conditionIds: readonly string[],
  isFocused: boolean,
): MarketResults {
  const [results, setResults] = useState(NONE);
  const followed = isFocused ? boundedLiveConditionIds(conditionIds).sort().join() : '';
  useEffect(() => {
    if (!followed) return;
    const stops = followed.split(',').map((id) =>
      liveFeed.on(`oracle:${id}`, (update) => {
        if (!isRecord(update) || !sameText(update.conditionId, id)) return;
        const { outcome } = update;
        if (typeof outcome !== 'string' || !outcome) return;
        setResults((known) =>
          known.get(id) === outcome ? known : new Map(known).set(id, outcome),
        );
      }),
    );
    return () => leaveLater(stops);
  }, [followed]);
  return results;
}

/** Reads soon when something is known to be outdated, and again for as long as it stays so. */
export function useReadWhileOutdated(outdated: string, read: () => void): void {
  useEffect(() => {
    if (!outdated) return;
    function readOn(): void {
      read();
      timer = setTimeout(readOn, READ_AGAIN_MS);
    }
    let timer = setTimeout(readOn, someTimeWithin(SPREAD_MS, chance));
    return () => clearTimeout(timer);
  }, [outdated, read]);
}
