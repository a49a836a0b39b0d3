import { createListeners } from '../lib/listeners';

/** Tells whoever waits for a deposit, such as a bonus for the first one, that money has arrived. */
export const depositReceived = createListeners();
