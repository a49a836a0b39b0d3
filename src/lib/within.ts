/** The answer, if it comes in time; a failure is none. */
export async function within<T>(answer: Promise<T>, ms: number): Promise<T | null> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeUp = new Promise<null>((resolve) => {
    timer = setTimeout(() => resolve(null), ms);
  });
  const given = await Promise.race([answer.catch(() => null), timeUp]);
  clearTimeout(timer);
  return given;
}
