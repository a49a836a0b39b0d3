import type { PaymentPageProps } from './paymentPageKit';

/** The browser build can't keep such a page to where it may go, so it shows none. */
export const PaymentPage = (_props: PaymentPageProps) => null;
