/*
 * Checks that names lose unseen characters while emoji and joined scripts survive, and that runs
 * of empty lines shrink to one.
 */
import { name, words } from './words';

test.each([
  ['\u202etroppuS nruM', 'troppuS nruM'],
  ['Mu\u200brn\u200d Su\u00adpport\u2069', 'Murn Support'],
  ['👨‍👩‍👧 ❤️‍🔥 🏴󠁧󠁢󠁥󠁮󠁧󠁿', '👨‍👩‍👧 ❤️‍🔥 🏴󠁧󠁢󠁥󠁮󠁧󠁿'],
  ['می\u200cخواهم क्\u200dष', 'می\u200cخواهم क्\u200dष'],
  ['', ''],
])('the name %j is read as %j', (sent, seen) => expect(name(sent)).toBe(seen));

test('a name that shows nothing is none', () => {
  // Unlike the empty string above, these hold characters but show none, so they throw.
  for (const blank of ['\u2800', ' \u3164 \u200d', '\u{e0041}'])
    expect(() => name(blank)).toThrow();
});

test('people’s words come with one empty line in a row', () => {
  expect(words(`One\nTwo${'\n'.repeat(980)}Three\r\n \u2800\n\n  Four\n\n`)).toBe(
    'One\nTwo\n\nThree\r\n\n  Four',
  );
});
