import {driver} from './driver';

/** `uri` is an address that only lives for a while: hand it to `files.keepCopy`. `type` is the MIME type. */
export type PickedFile = {
  uri: string;
  fileName?: string;
  fileSize?: number;
  type?: string;
  width?: number;
  height?: number;
};

export type CameraMode = 'photo' | 'video';

/** Each gives no files when the user cancels, and rejects on failure. */
export type PickersDriver = {
  /** Also saves what was taken to the device's photos. */
  openCamera(mode: CameraMode): Promise<PickedFile[]>;

  /** Photos and videos. A limit of 0 is none. */
  openLibrary(selectionLimit: number): Promise<PickedFile[]>;
  pickDocuments(options: {type: string; multiple: boolean}): Promise<PickedFile[]>;

  /** What the camera took while the system ended the app behind it. The caller deletes the originals. */
  takeInterrupted(): Promise<PickedFile[]>;
};

/** A browser opens its file dialog only for a few seconds after a press: put nothing slow before these. */
export const pickers: PickersDriver = driver;
