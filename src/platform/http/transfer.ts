import {Emitter} from '@/platform/events';

export type ProgressListener = (fraction: number, bytes: number) => void;

/** An upload or a download. A cancelled one rejects with the message "cancelled". */
export type Transfer<Result> = Promise<Result> & {
  progress(listener: ProgressListener): Transfer<Result>;
  cancel(): void;
};

export function startTransfer<Result>(
  work: (report: ProgressListener) => Promise<Result>,
  cancel: () => void,
): Transfer<Result> {
  const listeners = new Emitter<{progress: Parameters<ProgressListener>}>();
  const result = work((fraction, bytes) => listeners.emit('progress', fraction, bytes));
  const transfer: Transfer<Result> = Object.assign(result, {
    progress(listener: ProgressListener) {
      listeners.on('progress', listener);
      return transfer;
    },
    cancel,
  });
  return transfer;
}
