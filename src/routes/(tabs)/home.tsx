export { Home as default, RAIL_RERANK_AWAY_MS } from '../../home/Home';
