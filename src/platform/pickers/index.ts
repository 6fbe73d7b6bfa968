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

export type CameraOptions = {
  quality: number;
  mediaType: 'photo' | 'video';
  saveToPhotos: boolean;
};

/** A `selectionLimit` of 0 is no limit. */
export type LibraryOptions = {quality: number; mediaType: 'photo' | 'mixed'; selectionLimit: number};

export type DocumentOptions = {type: string; multiple: boolean};

/** Each gives no files when the user cancels, and rejects on failure. */
export type PickersDriver = {
  openCamera(options: CameraOptions): Promise<PickedFile[]>;
  openLibrary(options: LibraryOptions): Promise<PickedFile[]>;
  pickDocuments(options: DocumentOptions): Promise<PickedFile[]>;

  /** What was photographed or picked while the system ended the app, once. */
  takeInterrupted(): Promise<PickedFile[]>;
};

/** A browser opens its file dialog only for a few seconds after a press: put nothing slow before these. */
export const pickers: PickersDriver = driver;
