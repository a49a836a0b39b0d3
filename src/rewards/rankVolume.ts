/** In whole dollars, so that what was traded and what is missing make up the next tier. */
export function rankVolume(volumeUsd: number, nextFromUsd = 0) {
  const traded = Math.floor(volumeUsd);
  return { traded, missing: Math.max(0, Math.ceil(nextFromUsd) - traded) };
}
