import type {AppEvents} from '@/constants/events';

import {Emitter} from './emitter';

export {Emitter};

/** App-wide events that are not changes of a database. */
export const events = new Emitter<AppEvents>();
