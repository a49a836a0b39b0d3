/*
 * Shows the round page, or redirects to home when upDownHiddenOnIos() returns true.
 */
import { upDownHiddenOnIos } from '../money/hiddenMarkets';
import { TabRedirect } from '../ui/TabRedirect';
import { UpOrDownPage } from './UpOrDownPage';

const home = () => '/home' as const;

export const UpOrDown = () => (upDownHiddenOnIos() ? <TabRedirect to={home} /> : <UpOrDownPage />);
