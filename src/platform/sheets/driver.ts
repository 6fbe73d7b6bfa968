export {driver} from './driver.sim';
