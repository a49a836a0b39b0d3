export { Insights as default } from '../../portfolio/Insights';
