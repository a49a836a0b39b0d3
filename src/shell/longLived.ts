// Modules that work from the moment they load, in the order in which they must.
import '../wallet/MoneyStatusSession';
import '../session/PushSession';
import '../session/SignInGate';
import './SessionExpiry';
import './UpdateGate';
import '../markets/outcomeColorFile';
