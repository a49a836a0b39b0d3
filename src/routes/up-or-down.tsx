export { UpOrDown as default } from '../rounds/UpOrDown';
