import { type Reader, text } from '../../lib/reader';

/** Marks that turn the text after them, and letters that nobody sees. */
const UNSEEN =
  '\\u00ad\\u034f\\u061c\\u115f\\u1160\\u17b4\\u17b5\\u200b\\u200e\\u200f\\u202a-\\u202e\\u2060-\\u206f\\u2800\\u3164\\ufeff\\uffa0';
/** Some flags are spelt with letters that are unseen elsewhere. */
const TAGS = '(?:\\udb40[\\udc00-\\udc7f])+';
const IN_NAMES = new RegExp(`(\\ud83c\\udff4${TAGS})|[${UNSEEN}]|${TAGS}`, 'g');
/** They join emoji, and letters of scripts other than Latin, Greek and Cyrillic. */
const IDLE_JOINERS = /(^|[^\u0590-\uffff]|\s)[\u200c\u200d]+/g;
const EMPTY_LINES = new RegExp(`[\\n\\u2028\\u2029][\\s${UNSEEN}]*[\\n\\u2028\\u2029]`, 'g');

/** A name that shows nothing, or something else than it holds, could pass for another's. */
export const name: Reader<string> = (value) => {
  const sent = text(value);
  const seen = sent.replace(IN_NAMES, '$1').replace(IDLE_JOINERS, '$1');
  if (seen.trim() === '' && seen !== sent) throw new Error('Expected a name.');
  return seen;
};

/** One empty line parts people's words as well as a thousand, which would bury a screen. */
export const withoutEmptyLines = (sent: string): string => sent.trim().replace(EMPTY_LINES, '\n\n');

export const words: Reader<string> = (value) => withoutEmptyLines(text(value));
