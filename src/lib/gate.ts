/** Runs at most so many calls at once; the others wait in line. */
export function createGate(most: number) {
  const line: (() => void)[] = [];
  let running = 0;
  return async <T>(run: () => Promise<T>): Promise<T> => {
    if (running < most) running++;
    else await new Promise<void>((enter) => line.push(enter));
    try {
      return await run();
    } finally {
      const next = line.shift();
      // Whoever is next takes over the place.
      if (next) next();
      else running--;
    }
  };
}
