/*
 * Checks that only the first mark is replaced, that empty parts are dropped, and that a paragraph
 * without a mark stays whole.
 */
import { rulesParts } from './rulesText';

test('the source stands in its sentence, and nothing after it is lost', () => {
  const parts = rulesParts('By {source}, not {source}.', 'AP');
  expect(parts).toEqual([
    { text: 'By ' },
    { text: 'AP', isSource: true },
    { text: ', not {source}.' },
  ]);
  expect(rulesParts('{source}', 'AP')).toEqual([{ text: 'AP', isSource: true }]);
  expect(rulesParts('Plain', 'AP')).toEqual([{ text: 'Plain' }]);
});
