/*
 * Checks that the start screen's own params are cut from a link, even when encoded several times,
 * while others stay as written. A first and a later opening must give the same result.
 */
import { redirectSystemPath } from './systemPath';

jest.mock('../platform/secureStore', () => ({ secureStore: {} }));

test.each([
  ['murn://?deleted=1', 'murn://'],
  ['murn:///#?returnTo=withdraw', 'murn:///'],
  ['https://murn.example/?expired=1', 'https://murn.example/'],
  ['murn://?source=a&utm_source=mail&b=%25#end', 'murn://?utm_source=mail&b=%25#end'],
  ['murn://?a=1%2526%252565xpired%253D1&b', 'murn://?b'],
  ['murn://u/ana?deleted=1', '/u/ana'],
])('%s opens %s', (path, opened) => {
  for (const initial of [true, false]) expect(redirectSystemPath({ path, initial })).toBe(opened);
});
