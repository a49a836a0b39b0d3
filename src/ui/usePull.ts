import { useState } from 'react';

/** Reads again when the page is pulled down, once at a time. */
export function usePull(read: () => Promise<unknown>) {
  const [refreshing, setRefreshing] = useState(false);
  async function onRefresh() {
    if (refreshing) return;
    setRefreshing(true);
    await read();
    setRefreshing(false);
  }
  return { refreshing, onRefresh };
}
