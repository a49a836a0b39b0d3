/**
 * Ignores the link, as no native kit waits for it here.
 */
export function forwardPaymentReturn(_link: string): void {}
