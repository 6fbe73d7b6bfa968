/** One IndexedDB database with a single store of values by text key. For browser drivers only. */
export type IndexedStore<Value> = {
  get(key: string): Promise<Value | undefined>;
  entries(): Promise<[string, Value][]>;

  /** All changes or none, and in the order of the calls. `undefined` deletes its key. */
  write(changes: Iterable<readonly [string, Value | undefined]>): Promise<void>;
};

const STORE = 'entries';

export async function openIndexedStore<Value>(name: string): Promise<IndexedStore<Value>> {
  const open = async () => {
    const opening = indexedDB.open(name);
    opening.onupgradeneeded = () => opening.result.createObjectStore(STORE);
    const opened = await resultOf(opening);
    opened.onclose = async () => {
      const root = await navigator.storage.getDirectory();
      if ((await root.keys().next()).done) {
        // Somebody has deleted all that the site had stored. Only a new page can store anything again.
        location.reload();
      } else {
        // The browser has closed the database because the disk was full. The next call opens it again.
        database = undefined;
      }
    };
    return opened;
  };
  let database: IDBDatabase | undefined = await open();
  const connect = async () => (database ??= await open());
  const forReading = async () => (await connect()).transaction(STORE).objectStore(STORE);

  return {
    get: async (key) => resultOf<Value | undefined>((await forReading()).get(key)),
    async entries() {
      const store = await forReading();
      const [keys, values] = await Promise.all([resultOf(store.getAllKeys()), resultOf<Value[]>(store.getAll())]);
      return values.map((value, index) => [keys[index] as string, value]);
    },
    async write(changes) {
      const opened = await connect();
      await new Promise<void>((resolve, reject) => {
        const transaction = opened.transaction(STORE, 'readwrite');
        const store = transaction.objectStore(STORE);
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error ?? new Error(`The browser refused to write to ${name}.`));
        for (const [key, value] of changes) {
          if (value === undefined) {
            store.delete(key);
          } else {
            store.put(value, key);
          }
        }
        // Commits at once, because the browser may not get to it later if the user is leaving the page.
        transaction.commit();
      });
    },
  };
}

function resultOf<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
