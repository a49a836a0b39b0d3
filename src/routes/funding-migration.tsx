export { FundingMigrationScreen as default } from '../funding/conversion/FundingMigrationScreen';
