import {randomUUID} from 'node:crypto';
import {copyFileSync, mkdirSync, readFileSync, writeFileSync} from 'node:fs';
import {basename, dirname, join} from 'node:path';
import {fileURLToPath, pathToFileURL} from 'node:url';

import {DEVICE} from './device';

/** A text, or a file in the folder of the app that hands it over. */
type Shared = {value: string; mimeType: string; shareType: string};
type Picked = {uri: string; name: string; size: number; mimeType: string};

const ADDRESS = 'content://';
const PHOTO_TYPES: Record<string, string> = {jpeg: 'image/jpeg', png: 'image/png', svg: 'image/svg+xml'};

/** The path of a file, which the address of a provider holds as a whole. */
export const pathOf = (uri: string) =>
  fileURLToPath(uri.startsWith(ADDRESS) ? uri.replace(/^content:\/\/[^/]+/, 'file://') : uri);

export const contentUri = (path: string, app: string) => `${ADDRESS}${app}${pathToFileURL(path).pathname}`;

export type OtherApps = ReturnType<typeof createOtherApps>;

/** What other apps give to the app and get from it. It stays when the app ends. */
export function createOtherApps(home: string) {
  const folder = join(home, 'other_apps');
  const cache = join(home, 'cache');
  let shared: Shared[] = [];
  let sharedText: string | null = null;
  let picked: Picked[] = [];
  let hasPhoto = false;
  const kept = {photos: [] as string[], documents: [] as string[]};

  const result = (assets: object[]) => ({canceled: assets.length === 0, assets});

  /** Each file gets a folder of its own, so that it can keep its name. */
  function write(place: string, name: string, content: string | Buffer): string {
    const path = join(place, randomUUID(), name);
    mkdirSync(dirname(path), {recursive: true});
    writeFileSync(path, content);
    return path;
  }
  function keep(name: string, content: string): Picked {
    const uri = contentUri(write(folder, name, content), 'other.app');
    return {uri, name, size: Buffer.byteLength(content), mimeType: 'text/plain'};
  }

  /**
   * Does as MimeType.kt, which takes a file's type from its address. The system accepts pictures only with such a type.
   */
  const savePhoto = (uri: string) => {
    const [, extension = ''] = /^[\w.\-()%]*\.(\w+)$/.exec(basename(uri)) ?? [];
    const type = PHOTO_TYPES[extension] ?? 'none';
    if (!/^[\w-]+\/[\w-]+$/.test(type)) {
      throw new Error(`Invalid MIME type: ${type}`);
    }
    kept.photos.push(basename(pathOf(uri)));
  };

  return {
    /** The names of photos and the texts of documents that the app has saved outside its own folders. */
    kept,

    /** Whether the system ends the app while the camera is open. The photo is stored, but the next run is not told. */
    endsAppBehindCamera: false,

    /** The pages that the app has opened in a browser. */
    pages: [] as string[],

    /** The activities that the app has started. */
    started: [] as {action: string; params: Record<string, unknown>}[],

    /** Shares a text or the address of a file. Another app is free to invent such an address. */
    share(value: string) {
      shared = [{value, mimeType: 'text/plain', shareType: 'text'}];
      sharedText = null;
    },
    shareFile(name: string, content: string, text: string | null = null) {
      this.share(keep(name, content).uri);
      sharedText = text;
    },
    /** Sets the document that the user picks next. */
    chooseDocument(name: string, content: string) {
      picked = [keep(name, content)];
    },
    /** The address of a file that another app offers. */
    offer: (name: string, content: string) => keep(name, content).uri,
    hasPhoto: () => hasPhoto,

    modules() {
      return {
        DeviceBridge: {
          ...DEVICE.DeviceBridge,
          getSharedText: () => sharedText,
          nameOf: (address: string) => basename(pathOf(address)),
          copyFrom: (address: string, path: string) => copyFileSync(pathOf(address), path),
          saveCopy: (path: string) => void kept.documents.push(readFileSync(path, 'utf8')),
        },
        ExpoDocumentPicker: {getDocumentAsync: () => result(picked.splice(0))},
        ExpoIntentLauncher: {
          startActivity: (action: string, params: Record<string, unknown>) => void this.started.push({action, params}),
        },
        ExpoWebBrowser: {
          openBrowserAsync: (url: string) => {
            this.pages.push(url);
            return {type: 'opened'};
          },
        },
        ExponentImagePicker: {
          /** Does as MediaHandler.kt, which tells the size of a photo before it was compressed. */
          launchCameraAsync: () => {
            const photos = join(cache, 'ImagePicker');
            const path = join(photos, `${randomUUID()}.jpeg`);
            mkdirSync(photos, {recursive: true});
            writeFileSync(path, 'A photo');
            hasPhoto = true;
            const photo = {
              uri: pathToFileURL(path).href,
              fileName: basename(path),
              fileSize: 1e9,
              mimeType: 'image/jpeg',
            };
            return this.endsAppBehindCamera ? new Promise(() => {}) : result([photo]);
          },
        },
        ExpoMediaLibraryNext: {
          Asset: class {
            static create = savePhoto;
          },
          Album: class {
            static create = (_name: string, [uri]: string[]) => savePhoto(uri);
          },
        },
        ExpoSharing: {
          getSharedPayloads: () => shared,
          clearSharedPayloads: () => void (shared = []),
        },
      };
    },
  };
}
