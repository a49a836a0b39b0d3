export { WithdrawScreen as default } from '../withdraw/WithdrawScreen';
