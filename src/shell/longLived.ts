// Modules that work from the moment they load, in the order in which they must. All others run at
// their first use. A release with wrong settings stops at the first.
import '../server/releaseProfile';
import '../wallet/MoneyStatusSession';
import '../people/guildBonus/GuildBonusSession';
import '../session/PushSession';
import '../session/SignInGate';
import './SessionExpiry';
import './UpdateGate';
import '../markets/outcomeColorFile';
import { forgetFormats } from '../lib/dateText';
import { onAppActive } from '../platform/appState';
import { showNotifications } from '../platform/notifications';

showNotifications();
onAppActive(forgetFormats);
