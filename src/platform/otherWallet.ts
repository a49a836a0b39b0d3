/** On a phone people really send their coins, from a wallet that Murn knows nothing of. */
export function coinsSent(_address: string): void {}
