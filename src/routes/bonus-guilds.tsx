export { BonusGuilds as default } from '../guilds/bonus/BonusGuilds';
