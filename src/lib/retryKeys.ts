const KEPT_MS = 60 * 60_000;

type Deed = { what: string; key: string; failedAtMs: number };

/**
 * Names each thing that a person does with a key of its own. What failed keeps its key when the
 * same is tried again: it may have been done although its answer was lost.
 */
export function createRetryKeys({ newKey, now }: { newKey: () => string; now: () => number }) {
  let failed: Deed[] = [];
  return async <T>(what: string, send: (key: string) => Promise<T>): Promise<T> => {
    failed = failed.filter(({ failedAtMs }) => now() - failedAtMs < KEPT_MS);
    const earlier = failed.find((deed) => deed.what === what);
    failed = failed.filter((deed) => deed !== earlier);
    const key = earlier?.key ?? newKey();
    try {
      return await send(key);
    } catch (error) {
      failed.push({ what, key, failedAtMs: now() });
      throw error;
    }
  };
}
