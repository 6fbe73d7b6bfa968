import {files} from '@/platform/files';

import type {DocumentsDriver, LocalDocument, Mail, SharedText} from './index';

type Action = Exclude<keyof DocumentsDriver, 'Host' | 'opensPdfs'>;

type Details = SharedText | LocalDocument | Mail | {path: string; album?: string};

let nextFailure: Error | undefined;

export const driver: DocumentsDriver = {
  shareText: (content) => record('shareText', content),
  shareFile: (path) => record('shareFile', {path}),
  opensPdfs: true,
  openDocument: (document) => record('openDocument', document),
  saveFile: (path) => record('saveFile', {path}),
  saveToPhotos: (path, album) => record('saveToPhotos', {path, album}),
  email: (mail) => record('email', mail),
  shareMail: (mail) => record('shareMail', mail),
  Host: () => null,
};

export const control = {
  done: [] as ({action: Action} & Details)[],
  failNext(error = new Error('No app can take this.')) {
    nextFailure = error;
  },
  reset() {
    control.done = [];
    nextFailure = undefined;
  },
};

async function record(action: Action, details: Details) {
  const failure = nextFailure;
  nextFailure = undefined;
  if (failure) {
    throw failure;
  }
  if ('path' in details && !files.exists(details.path)) {
    throw new Error('The file does not exist.');
  }
  control.done.push({action, ...details});
}
