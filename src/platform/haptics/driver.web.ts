import {emptyFunction} from '@/utils/functions';

import type {HapticsDriver} from '.';

export const driver: HapticsDriver = {haptic: emptyFunction};
