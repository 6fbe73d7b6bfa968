import {createRollingLog} from './rolling_log';

export const driver = createRollingLog();
