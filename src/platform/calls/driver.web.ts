// Not built yet.
export {driver} from './driver.sim';
