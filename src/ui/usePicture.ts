import { useEffect, useState } from 'react';
import { onConnectionBack } from '../server/connection';

/**
 * What an `Image` takes to draw a photo's address, or a picture of the app. Null when there is
 * none, and when it can't be loaded, until another is named or the connection returns.
 */
export function usePicture(source: string | number | null | undefined) {
  const [load, setLoad] = useState({ source, failed: false });
  if (load.source !== source) setLoad({ source, failed: false });
  const hasFailed = load.source === source && load.failed;
  useEffect(() => {
    if (hasFailed) return onConnectionBack(() => setLoad({ source, failed: false }));
  }, [hasFailed, source]);

  if (!source || hasFailed) return null;
  return {
    source: typeof source === 'string' ? { uri: source } : source,
    // A late error may speak of a picture that is no longer shown.
    onError: () =>
      setLoad((current) => (current.source === source ? { source, failed: true } : current)),
  };
}
