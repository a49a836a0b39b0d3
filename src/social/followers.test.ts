import { followerNames } from './followers';
import { readFollowers, saveFollowers } from './followersCache';

test('the list that was saved longest ago leaves first', () => {
  const snapshot = { followers: [], hasMore: false };
  for (let at = 0; at < 20; at++) saveFollowers(String(at), snapshot);
  saveFollowers('0', snapshot);
  saveFollowers('20', snapshot);
  expect(['0', '1', '2', '20'].filter((key) => readFollowers(key))).toEqual(['0', '2', '20']);
});

test('a row says a name once', () => {
  const names = (handle?: string, displayName?: string) =>
    Object.values(followerNames({ userId: 'x', handle, displayName }));
  expect(names('ann', ' ANN ')).toEqual(['ann', null]);
  expect(names('ann', 'Ann Lee')).toEqual(['Ann Lee', '@ann']);
  expect(names(undefined, 'Ann Lee')).toEqual(['Ann Lee', null]);
  expect(names()).toEqual(['Trader', null]);
});
