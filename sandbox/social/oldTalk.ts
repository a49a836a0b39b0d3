/*
 * Removes the traders' notes on markets that can no longer be looked up, then the comments left
 * without a post. Notes by other accounts stay.
 */
import { listingById } from '../markets/catalogue';
import { TRADERS } from '../markets/traders';
import type { Sandbox } from '../sandbox';
import { postById } from './postRecords';

/** Markets come and go: what the traders wrote about one leaves with it, and the answers too. */
export function forgetOldTalk(sandbox: Sandbox): void {
  const { markets, social } = sandbox.world;
  const gone = Object.keys(markets.notes).filter((id) => !listingById(id, sandbox.now()));
  if (gone.length === 0) return;
  for (const id of gone) {
    const kept = markets.notes[id]?.filter(
      ({ userId }) => !TRADERS.some((trader) => trader.userId === userId),
    );
    if (kept?.length) markets.notes[id] = kept;
    else delete markets.notes[id];
  }
  const posts = new Map<string, boolean>();
  // Must follow the removal of notes, because it asks which posts still exist. The map saves a
  // lookup per comment, and ?? lets a remembered false count.
  social.comments = social.comments.filter(({ postId }) => {
    const known = posts.get(postId) ?? postById(sandbox, postId) !== null;
    posts.set(postId, known);
    return known;
  });
  sandbox.changed();
}
