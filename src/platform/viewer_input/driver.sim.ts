/*
 * Ignores keys and wheel, so there is no listening to end.
 */
import type {ViewerInputDriver} from '.';

export const driver: ViewerInputDriver = {listenToKeysAndWheel: () => undefined};
