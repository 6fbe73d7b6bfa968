import {first, type Observable} from 'rxjs';

import {appState} from '@/platform/app_state';
import {files} from '@/platform/files';
import {createStore} from '@/utils/store';

/** A channel may be empty or gone, and then no messages will come. */
const LONGEST_WAIT_MS = 1500;

/** Pictures follow the text, and one of them can keep the device busy for good. */
const PROVEN_AFTER_MS = 3000;
/** A folder, since it stands at once. An app that a message has frozen leaves it behind. */
const MARK = `${files.documentDir}/reopening`;

const isReopening = createStore(false);

/** The start is on its way to the channel or thread that was open last. */
export function beginReopening(): void {
  isReopening.set(true);
  setTimeout(endReopening, LONGEST_WAIT_MS);

  files.makeDir(MARK);
  const prove = () => {
    clearTimeout(timer);
    background.remove();
    files.remove(MARK);
  };
  const timer = setTimeout(prove, PROVEN_AFTER_MS);
  const background = appState.onChange(prove);
}

/** Whether the last start has never got through what it reopened. Says so once. */
export function hasLastReopeningFailed(): boolean {
  const hasFailed = files.exists(MARK);
  files.remove(MARK);
  return hasFailed;
}

/** Its messages are drawn. */
export function endReopening(): void {
  isReopening.set(false);
}

/** For work that can wait until then. Tells once, and at once where nothing is being reopened. */
export function whenReopened(): Observable<unknown> {
  return isReopening.observe().pipe(first((is) => !is));
}
