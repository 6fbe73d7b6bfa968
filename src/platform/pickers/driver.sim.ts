import {uuidV4} from '@/platform/crypto';
import {files} from '@/platform/files';

import type {PickedFile, PickersDriver} from './index';

type FileToPick = Pick<PickedFile, 'type' | 'width' | 'height'> & {
  fileName: string;
  /** Missing for a file that cannot be read, as one in a cloud without a connection. */
  content?: string | Uint8Array;
};

let interrupted: FileToPick[] = [];
let nextPick: FileToPick[] | Error = [];

export const driver: PickersDriver = {
  openCamera: () => pick('camera'),
  openLibrary: () => pick('library'),
  pickDocuments: () => pick('documents'),
  takeInterrupted: () => Promise.all(interrupted.splice(0).map(putOnDevice)),
};

export const control = {
  opened: [] as string[],

  /** What the user picks next, in whichever picker, or its failure. Until this is called, the user cancels. */
  pickNext(pick: FileToPick[] | Error) {
    nextPick = pick;
  },
  interrupt(pick: FileToPick[]) {
    interrupted = pick;
  },
  reset() {
    control.opened = [];
    interrupted = [];
    nextPick = [];
  },
};

async function pick(picker: string): Promise<PickedFile[]> {
  const picked = nextPick;
  nextPick = [];
  control.opened.push(picker);
  if (!Array.isArray(picked)) {
    throw picked;
  }
  return Promise.all(picked.map(putOnDevice));
}

async function putOnDevice({content, ...file}: FileToPick): Promise<PickedFile> {
  if (content === undefined) {
    return {...file, uri: `content://cloud/${uuidV4()}`};
  }
  const path = `/picked/${uuidV4()}`;
  await (typeof content === 'string' ? files.writeText(path, content) : files.writeBytes(path, content));
  const {uri, size} = files.info(path);
  return {...file, uri, fileSize: size};
}
