/*
 * Reads whom a viewer follows as a set of user ids, and shares it as a reading kept fresh for 30
 * seconds.
 */
import { getFollowing } from '../server/endpoints/accounts';
import { createReading } from '../ui/reading';

export const readFollowing = async (viewerId: string): Promise<ReadonlySet<string>> =>
  new Set((await getFollowing(viewerId)).following.map(({ userId }) => userId));

/** Whom the viewer follows. */
export const following = createReading('following', readFollowing, { freshMs: 30_000 });
