export {driver} from './log_only';
