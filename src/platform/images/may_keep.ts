import {declareSlot} from '@/utils/slot';

/** Whether the device may keep this picture of the server whose `cachePath` comes first. */
export const mayKeepPicture = declareSlot('mayKeepPicture', async (_cachePath: string, _uri: string) => false);
