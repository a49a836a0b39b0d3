export { DepositScreen as default } from '../funding/stripe/StripeDepositScreen';
