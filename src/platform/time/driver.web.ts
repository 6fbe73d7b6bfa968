import type {TimeDriver} from '.';
import {nextFrame, whenIdle} from './frames';
import {startTimer} from './long_timer';

export const driver: TimeDriver = {startBackgroundTimer: startTimer, nextFrame, whenIdle};
