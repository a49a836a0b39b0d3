import { createListeners } from '../lib/listeners';
import type { DialogRequest } from './dialogs';

const changed = createListeners();
let queue: readonly DialogRequest[] = [];

function replace(next: readonly DialogRequest[]) {
  queue = next;
  changed.emit();
}

/** What the page's own dialog component shows: the oldest request that is still open. */
export const dialogRequests = {
  get: (): DialogRequest | null => queue[0] ?? null,
  subscribe: changed.add,
  close: () => replace(queue.slice(1)),
};

export function showDialog(request: DialogRequest): void {
  replace([...queue, request]);
}
