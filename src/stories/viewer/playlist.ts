import type { Story, StoryAuthor } from '../../server/records/people';

const DAY_MS = 24 * 60 * 60_000;

/** Stories in the order in which they are watched, and the one that stands now. */
export type Playlist = { authors: readonly StoryAuthor[]; author: number; story: number };

export const isOver = ({ createdAt }: Story, now: number): boolean =>
  createdAt !== undefined && now - Date.parse(createdAt) >= DAY_MS;

/** What can be watched now: without stories that have ended meanwhile, and without empty authors. */
export function lasting(authors: readonly StoryAuthor[], now: number): StoryAuthor[] {
  return authors
    .map((author) => ({
      ...author,
      stories: author.stories.filter((story) => !isOver(story, now)),
    }))
    .filter(({ stories }) => stories.length > 0);
}

export function shownIn({ authors, author, story }: Playlist) {
  const by = authors[author];
  const shown = by?.stories[story];
  return by && shown ? { author: by, story: shown } : null;
}

/** Begins with what the viewer hasn't seen of the author. Null where there is no such author. */
function enter(authors: readonly StoryAuthor[], author: number): Playlist | null {
  const by = authors[author];
  if (!by) return null;
  const unseen = by.stories.findIndex(({ seen }) => !seen);
  return { authors, author, story: Math.max(0, unseen) };
}

/** Of one author, or of the first one; null when there is nothing to watch. */
export function startPlaylist(authors: readonly StoryAuthor[], userId?: string): Playlist | null {
  return enter(authors, userId ? authors.findIndex((author) => author.userId === userId) : 0);
}

export const nextAuthor = ({ authors, author }: Playlist) => enter(authors, author + 1);

/** The first author begins anew. */
export const previousAuthor = ({ authors, author }: Playlist): Playlist =>
  enter(authors, author - 1) ?? { authors, author, story: 0 };

export function nextStory(list: Playlist): Playlist | null {
  const next = { ...list, story: list.story + 1 };
  return shownIn(next) ? next : nextAuthor(list);
}

/** Before an author's first story stands the last one of the author before. */
export function previousStory({ authors, author, story }: Playlist): Playlist {
  if (story > 0) return { authors, author, story: story - 1 };
  const before = authors[author - 1];
  return before
    ? { authors, author: author - 1, story: before.stories.length - 1 }
    : { authors, author, story };
}

/** Takes the story out that stands now; the one after it takes its place. */
export function withoutStory(list: Playlist): Playlist | null {
  const { authors, author, story } = list;
  const by = authors[author];
  if (!by) return null;
  const stories = by.stories.filter((_, index) => index !== story);
  if (stories.length === 0) return withoutAuthor(list);
  const left = authors.map((other) => (other === by ? { ...by, stories } : other));
  return story < stories.length
    ? { authors: left, author, story }
    : nextAuthor({ authors: left, author, story });
}

export function withoutAuthor({ authors, author }: Playlist): Playlist | null {
  return enter(
    authors.filter((_, index) => index !== author),
    author,
  );
}

/** The pictures that come next, to be there in time. */
export function upcoming(list: Playlist, count: number): string[] {
  const pictures: string[] = [];
  let next = nextStory(list);
  while (next && pictures.length < count) {
    const shown = shownIn(next);
    if (shown) pictures.push(shown.story.mediaUrl);
    next = nextStory(next);
  }
  return pictures;
}
