import { Redirect } from 'expo-router';
import { upDownHiddenOnIos } from '../money/hiddenMarkets';
import { UpOrDownPage } from './UpOrDownPage';

export const UpOrDown = () => (upDownHiddenOnIos() ? <Redirect href="/home" /> : <UpOrDownPage />);
