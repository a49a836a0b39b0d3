export { Setup as default } from '../funding/setup/Setup';
