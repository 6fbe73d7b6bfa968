import {forgetListeners, pressBack} from './common';

export {driver} from './common';

export const control = {press: pressBack, reset: forgetListeners};
