const SOURCE = '{source}';

export type RulesPart = { text: string; isSource?: true };

/** A paragraph of the rules with its source in place. */
export function rulesParts(paragraph: string, source: string | undefined): RulesPart[] {
  const at = paragraph.indexOf(SOURCE);
  if (at < 0 || !source) return [{ text: paragraph }];
  const parts: RulesPart[] = [
    { text: paragraph.slice(0, at) },
    { text: source, isSource: true },
    { text: paragraph.slice(at + SOURCE.length) },
  ];
  return parts.filter(({ text }) => text !== '');
}
