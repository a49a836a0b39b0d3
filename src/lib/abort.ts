/**
 * Makes and recognises cancellation errors by their name, and offers a wait that an abort signal
 * can cut short with such an error.
 */
export function abortError(message = 'Request canceled.'): Error {
  const error = new Error(message);
  error.name = 'AbortError';
  return error;
}

export function isAbort(error: unknown): boolean {
  return error instanceof Error && error.name === 'AbortError';
}

export function sleep(ms: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(abortError());
    const stop = () => {
      clearTimeout(timer);
      reject(abortError());
    };
    const timer = setTimeout(() => {
      // Otherwise a long-lived signal would gather one listener for each finished wait.
      signal?.removeEventListener('abort', stop);
      resolve();
    }, ms);
    signal?.addEventListener('abort', stop, { once: true });
  });
}
