export { default } from './edit';
