export { Markets as default } from '../home/lists/Markets';
