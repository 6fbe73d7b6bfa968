import {createContext} from 'react';

/**
 * What a long press on the row around a control does. It also does this on a control without a long press of its own.
 */
export const HeldRow = createContext<(() => unknown) | undefined>(undefined);
