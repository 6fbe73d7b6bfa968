import type {AppEvents} from '@/constants/events';

import {Emitter} from './emitter';

export {Emitter};

/** What happens in the app that is no change of a database. */
export const events = new Emitter<AppEvents>();
