import type {SecureStorageDriver} from './index';

type Failure = 'reportsFalse' | 'rejects';

const entries = new Map<string, string>();
let nextFailures: Failure[] = [];
let isFull = false;

export const driver: SecureStorageDriver = {
  read: async (key) => entries.get(key),
  async write(key, value) {
    if (isFull) {
      throw new Error('No space left on device');
    }
    return change(() => entries.set(key, value));
  },
  remove: (key) => change(() => entries.delete(key)),
};

/** Contents are read and written through `secureStorage` itself. */
export const control = {
  /** A deletion counts as a write. */
  failNextWrite(how: Failure, times = 1) {
    nextFailures = Array(times).fill(how);
  },
  /** A full device can still delete. */
  setFull(value: boolean) {
    isFull = value;
  },
  reset() {
    entries.clear();
    nextFailures = [];
    isFull = false;
  },
};

async function change(apply: () => void): Promise<boolean> {
  const failure = nextFailures.pop();
  if (failure === 'rejects') {
    throw new Error('The secure storage is not available.');
  }
  if (!failure) {
    apply();
  }
  return !failure;
}
