type Reload = () => Promise<unknown>;

/** A pull of the page reloads each of its parts; the parts tell how. */
export function createPulls() {
  const reloads = new Set<Reload>();
  return {
    add(reload: Reload): () => void {
      reloads.add(reload);
      return () => void reloads.delete(reload);
    },
    /** Over when every part is done, however it went. */
    pull: () => Promise.allSettled([...reloads].map((reload) => reload())),
  };
}
export type Pulls = ReturnType<typeof createPulls>;
