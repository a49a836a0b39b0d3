export { ResultScreen as default } from '../../trade-sheets/receipt/ResultScreen';
