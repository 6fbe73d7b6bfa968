import type {Answer, Call, Calls} from './browser_thread';
import {SqliteError} from './error';
import type {SqliteDriver} from './index';

type Waiting = {resolve: (value: never) => void; reject: (error: Error) => void};

const waiting = new Map<number, Waiting>();
let lastId = 0;
let thread: Worker | undefined;

export const driver: SqliteDriver = {
  loadSqlite() {
    thread ??= startThread();
  },

  // A failure is ignored here, because the first opening reports it as well.
  warmUpSqlite: () => void call('start').catch(() => undefined),

  async openDriver(path) {
    const connection = await call('open', path);
    return {
      read: (statement) => call('read', connection, statement),
      write: (statements) => call('write', connection, statements),
      vacuum: (intoPath) =>
        intoPath === undefined
          ? call('write', connection, [{text: 'VACUUM', args: []}])
          : call('vacuumInto', connection, intoPath),
      async emptyLog() {
        await call('read', connection, {text: 'PRAGMA wal_checkpoint(TRUNCATE)', args: []});
      },
      close: () => call('close', connection),
    };
  },

  deleteDatabase: (path) => call('deleteFiles', path),
};

function call<Name extends keyof Calls>(name: Name, ...args: Parameters<Calls[Name]>): ReturnType<Calls[Name]>;
function call(name: keyof Calls, ...args: unknown[]): Promise<unknown> {
  thread ??= startThread();
  const message: Call = {id: ++lastId, name, args};
  thread.postMessage(message);
  return new Promise((resolve, reject) => waiting.set(message.id, {resolve, reject}));
}

function startThread() {
  const started = new Worker(new URL('./browser_thread', location.href));
  started.addEventListener('message', ({data: answer}: MessageEvent<Answer>) => {
    const caller = waiting.get(answer.id);
    waiting.delete(answer.id);
    if ('value' in answer) {
      caller?.resolve(answer.value as never);
    } else {
      const {code, failure} = answer;
      caller?.reject(code === undefined ? new Error(failure) : new SqliteError(code, failure));
    }
  });
  // The thread answers with its own failures. This one is a file that was lost on the way: see `public/start_again.js`.
  started.addEventListener('error', (event) => {
    event.preventDefault();
    window.dispatchEvent(new Event('scriptlost'));
  });
  return started;
}
