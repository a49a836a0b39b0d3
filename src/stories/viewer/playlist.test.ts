/*
 * Checks the playlist functions on three small authors: where watching begins, how it moves
 * between stories and authors, what follows a removal, and when a story ends. Positions are built
 * from plain indexes and compared by story id.
 */
import type { Story, StoryAuthor } from '../../server/records/people';
import {
  lasting,
  nextAuthor,
  nextStory,
  type Playlist,
  previousAuthor,
  previousStory,
  shownIn,
  startPlaylist,
  upcoming,
  withoutAuthor,
  withoutStory,
} from './playlist';

/** Stories in capitals have been seen. */
const by = (userId: string, names: string): StoryAuthor => ({
  userId,
  profile: null,
  allSeen: false,
  stories: [...names].map((name) => ({
    id: name.toLowerCase(),
    mediaUrl: `/${name.toLowerCase()}`,
    mediaType: 'image',
    createdAt: undefined,
    seen: name !== name.toLowerCase(),
  })),
});
/**
 * Ann has a seen, b and c new; both of Ben's stories, d and e, are seen; Eve has one new story, f.
 */
const AUTHORS = [by('ann', 'Abc'), by('ben', 'DE'), by('eve', 'f')];
const at = (author: number, story: number): Playlist => ({ authors: AUTHORS, author, story });
/**
 * A null list stays null, but a position that points at no story gives undefined, so toBeNull
 * tells the two apart.
 */
const idOf = (list: Playlist | null) => list && shownIn(list)?.story.id;

test('an author begins with what is new, and all are watched in turn', () => {
  expect(idOf(startPlaylist(AUTHORS))).toBe('b');
  // Nothing of Ben's is new: findIndex gives -1, which is raised to 0, his first story.
  expect(idOf(startPlaylist(AUTHORS, 'ben'))).toBe('d');
  expect(startPlaylist(AUTHORS, 'nobody')).toBeNull();
  expect(startPlaylist([])).toBeNull();
  expect(idOf(nextStory(at(0, 1)))).toBe('c');
  expect(idOf(nextStory(at(0, 2)))).toBe('d');
  expect(nextStory(at(2, 0))).toBeNull();
  expect(idOf(nextAuthor(at(0, 0)))).toBe('d');
  // Going back by story lands on Ann's last one, c; going back by author lands on her first new
  // one, b.
  expect(idOf(previousStory(at(1, 0)))).toBe('c');
  expect(idOf(previousStory(at(0, 0)))).toBe('a');
  expect(idOf(previousAuthor(at(1, 1)))).toBe('b');
  expect(idOf(previousAuthor(at(0, 2)))).toBe('a');
  expect(upcoming(at(0, 1), 2)).toEqual(['/c', '/d']);
  expect(upcoming(at(2, 0), 2)).toEqual([]);
});

test('what is taken out leaves its place to the next', () => {
  expect(idOf(withoutStory(at(0, 0)))).toBe('b');
  // Ann keeps two stories, so index 2 is past her end and Ben is entered.
  expect(idOf(withoutStory(at(0, 2)))).toBe('d');
  expect(idOf(withoutStory(at(2, 0)))).toBeNull();
  expect(idOf(withoutAuthor(at(0, 0)))).toBe('d');
  const afterDelete = withoutStory(at(0, 2));
  expect(afterDelete && idOf(previousStory(afterDelete))).toBe('b');
});

test('a story ends after a day', () => {
  const [ann] = AUTHORS;
  const told = ann ? [{ ...ann, stories: ann.stories.map(dated) }] : [];
  const idsAt = (time: string) =>
    lasting(told, Date.parse(time)).map(({ stories }) => stories.map(({ id }) => id));
  expect(idsAt('2030-01-02T09:59:59Z')).toEqual([['a', 'b', 'c']]);
  // Story a is exactly 24 hours old here, and that already counts as over.
  expect(idsAt('2030-01-02T10:00:00Z')).toEqual([['b', 'c']]);
  // Ann has no stories left, so she is dropped too, rather than kept with an empty list.
  expect(idsAt('2030-01-02T12:00:00Z')).toEqual([]);
});

/** One an hour, from ten o'clock on. */
const dated = (story: Story, index: number): Story => ({
  ...story,
  createdAt: `2030-01-01T${10 + index}:00:00Z`,
});
