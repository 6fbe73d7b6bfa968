import type {Page} from 'playwright-core';

/** Reads all files in which the browser's SQLite keeps databases. */
const READ_FILES = `navigator.storage.getDirectory()
  .then((root) => root.getDirectoryHandle('expo-sqlite'))
  .then((folder) => Array.fromAsync(folder.values(), async (handle) => ({handle, contents: await (await handle.getFile()).text()})))`;

export function isOnDisk(page: Page, text: string): Promise<boolean> {
  return page.evaluate(
    `${READ_FILES}.then((files) => files.some(({contents}) => contents.includes(${JSON.stringify(text)})))`,
  );
}

/** Overwrites the database that holds the text, and its log. Each file starts with a page that names it. */
export function spoilDatabaseWith(page: Page, text: string): Promise<void> {
  return page.evaluate(`(async () => {
    const files = await ${READ_FILES};
    const name = files.find(({contents}) => contents.includes(${JSON.stringify(text)})).contents.slice(0, 32);
    for (const {handle} of files.filter(({contents}) => contents.startsWith(name))) {
      const stream = await handle.createWritable({keepExistingData: true});
      await stream.write({type: 'write', position: 4096, data: new Uint8Array(4096).fill(0xff)});
      await stream.close();
    }
  })()`);
}

/**
 * Leaves no room for the site until the page closes, or the function is called that this returns. For another half
 * minute, Chromium still takes changes into IndexedDB, which holds tokens and folders.
 */
export async function fillDisk(page: Page, origin: string): Promise<() => Promise<unknown>> {
  const session = await page.context().newCDPSession(page);
  await session.send('Storage.overrideQuotaForOrigin', {origin, quotaSize: 1});
  return () => session.send('Storage.overrideQuotaForOrigin', {origin});
}

/** Forgets the folder and those directly in it, as if they had been made on a full disk. What lies deeper stays. */
export function loseFolder(page: Page, path: string): Promise<void> {
  return page.evaluate(`new Promise((resolve, reject) => {
    const opening = indexedDB.open('files');
    opening.onsuccess = () => {
      const transaction = opening.result.transaction('entries', 'readwrite');
      const store = transaction.objectStore('entries');
      store.getAllKeys().onsuccess = ({target}) =>
        target.result
          .filter((key) => key === '${path}' || key.slice(0, key.lastIndexOf('/')) === '${path}')
          .forEach((key) => store.delete(key));
      transaction.oncomplete = () => resolve(opening.result.close());
      transaction.onabort = reject;
    };
  })`);
}

/** Stores the files as earlier releases did, which had the contents in the database, or else their names. */
export function storeFilesAsBefore(page: Page, inDatabase: 'contents' | 'names'): Promise<void> {
  return page.evaluate(`(async () => {
    const root = await navigator.storage.getDirectory();
    const contents = await root.getDirectoryHandle('files');
    const list = JSON.parse(await (await (await root.getFileHandle('list_of_files')).getFile()).text());
    const files = [];
    for (const [path, name] of list) {
      const file = await (await contents.getFileHandle(name)).getFile();
      files.push([path, ${inDatabase === 'names'} ? name : new Blob([await file.arrayBuffer()])]);
    }
    await new Promise((resolve, reject) => {
      const opening = indexedDB.open('files');
      opening.onsuccess = () => {
        const transaction = opening.result.transaction('entries', 'readwrite');
        files.forEach(([path, content]) => transaction.objectStore('entries').put(content, path));
        transaction.oncomplete = () => resolve(opening.result.close());
        transaction.onabort = reject;
      };
    });
    if (${inDatabase === 'contents'}) {
      await root.removeEntry('files', {recursive: true});
    }
    await root.removeEntry('list_of_files');
  })()`);
}

export const SPOILED_BYTES = 1000;

const LIST_PICTURES = `(async () => {
  const kept = [];
  const pictures = await (await navigator.storage.getDirectory()).getDirectoryHandle('pictures', {create: true});
  for await (const folder of pictures.values()) {
    kept.push(...(await Array.fromAsync(folder.values())));
  }
  return kept;
})()`;

/**
 * The sizes of all pictures that the app has kept. The one that will be dropped first comes first. Empty files are left
 * out, since they are only begun.
 */
export function keptPictures(page: Page): Promise<number[]> {
  return page.evaluate(`(async () => {
    // A picture may be dropped meanwhile.
    const reading = (await ${LIST_PICTURES}).map((handle) => handle.getFile().catch(() => []));
    const kept = (await Promise.all(reading)).flat().sort((one, other) => one.lastModified - other.lastModified);
    return kept.map(({size}) => size).filter(Boolean);
  })()`);
}

/** Leaves the pictures as a crash of the device may. */
export function spoilPictures(page: Page): Promise<void> {
  return page.evaluate(`(async () => {
    for (const handle of await ${LIST_PICTURES}) {
      const stream = await handle.createWritable();
      await stream.write(new Uint8Array(${SPOILED_BYTES}));
      await stream.close();
    }
  })()`);
}
