/** The number of a text such as "52.3%"; null for anything else, a missing chance included. */
export function percentage(text: string): number | null {
  const [, digits] = /^(\d+(?:\.\d+)?)%$/.exec(text) ?? [];
  const value = Number(digits);
  return value >= 0 && value <= 100 ? value : null;
}

/** Up's share of the two chances in percent, which need not add up to 100 themselves. */
export function upShare(upChance: string, downChance: string): number | null {
  const [up, down] = [percentage(upChance), percentage(downChance)];
  return up === null || down === null || up + down === 0 ? null : (up / (up + down)) * 100;
}
