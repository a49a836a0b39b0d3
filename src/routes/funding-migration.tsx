import { PlainPage } from '../shell/PlainPage';

export default function FundingMigrationScreen() {
  return <PlainPage title="Move your balance" />;
}
