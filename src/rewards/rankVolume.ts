/** In whole dollars, so that what was traded and what is missing make up the next tier. */
export function rankVolume(volumeUsd: number, nextFromUsd = 0) {
  const rounded = Math.round(volumeUsd);
  const traded = volumeUsd < nextFromUsd ? Math.min(rounded, nextFromUsd - 1) : rounded;
  return { traded, missing: Math.max(0, nextFromUsd - traded) };
}
