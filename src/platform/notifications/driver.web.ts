import {driver as simulated} from './driver.sim';
import type {Notifications} from './index';

export const driver: Notifications = {...simulated, receivesPush: false};
