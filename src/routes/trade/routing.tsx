export { RoutingScreen as default } from '../../trade-sheets/routing/RoutingScreen';
