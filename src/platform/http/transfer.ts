import {createSignal} from '@/platform/signal';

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
  const progress = createSignal<Parameters<ProgressListener>>('transfer progress');
  const result = work(progress.emit);
  const transfer: Transfer<Result> = Object.assign(result, {
    progress(listener: ProgressListener) {
      progress.on(listener);
      return transfer;
    },
    cancel,
  });
  return transfer;
}
