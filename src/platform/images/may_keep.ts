import {declareSlot} from '@/utils/slot';

/** Whether the device may store the pictures of the server whose `cachePath` this is. */
export const mayKeepPictures = declareSlot('mayKeepPictures', async (_cachePath: string) => false);
