import type { Sandbox } from '../sandbox';
import { listingsAt } from './catalogue';
import { notesOf } from './notes';

/** Markets follow from the clock; only what people wrote about them is kept. */
export function seedMarkets(sandbox: Sandbox): void {
  for (const { market, ladder, inLists } of listingsAt(sandbox.now())) {
    if (inLists) notesOf(sandbox, (ladder ?? market).conditionId);
  }
}
