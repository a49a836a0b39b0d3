/** A line such as "58% win rate · 14 trades" that breaks between its figures, never inside one. */
export const figureLine = (line: string): string =>
  line
    .split(' · ')
    .map((figure) => figure.replaceAll(' ', '\u00a0'))
    .join('\u00a0· ');
