export { GuildsLayout as default } from '../../guilds/GuildsLayout';
