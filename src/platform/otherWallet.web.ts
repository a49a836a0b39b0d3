/*
 * Starts the sandbox transfer without waiting and drops its failure.
 */
import { sendCoins } from './signIn.web';

export const coinsSent = (address: string): void => void sendCoins(address).catch(() => undefined);
