import {useEffect, useState} from 'react';

import {LocaleProvider} from '@/components/providers/locale_provider';
import {openFiles} from '@/platform/files';
import {PlatformHosts} from '@/platform/hosts';
import {logFile} from '@/platform/logs';
import {RouterRoot} from '@/platform/router';
import {claimApp, hasSecureContext, loadFonts, onClaimLost, reloadApp} from '@/platform/runtime';
import {shareEntry} from '@/platform/share_entry';
import {useSignal} from '@/platform/signal';
import {warmUpSqlite} from '@/platform/sqlite';
import {CannotStart, type Obstacle} from '@/screens/cannot_start';
import {ShareExtension} from '@/share_extension';
import {FONT_FILES} from '@/theme/fonts';
import {startDetached} from '@/utils/detached';
import {logError, logWarning} from '@/utils/log';
import {withTimeLimit} from '@/utils/promises';

type Start = 'pending' | 'done' | Obstacle;

const LONGEST_FONT_WAIT_MS = 2000;
const LOG_FILES = {maximumFileSize: 1_048_576, maximumNumberOfFiles: 2};

// Android may mount the root again in a process that lives on.
let firstStart: Promise<Start> | undefined;

/** Draws the routes once the app has its storage to itself, or else says what stands in the way. */
export function Root() {
  const [start, setStart] = useState<Start>('pending');

  useEffect(() => {
    firstStart ??= Promise.all([openStorage({takeOver: false}), waitForFonts()]).then(([outcome]) => outcome);
    startDetached(firstStart.then(setStart), 'Starting the app');
  }, []);

  function takeOver() {
    setStart('pending');
    startDetached(openStorage({takeOver: true}).then(setStart), 'Starting the app');
  }

  if (start === 'pending') {
    return null;
  }
  return (
    <>
      {start === 'done' ? (
        <Entries />
      ) : (
        <LocaleProvider>
          <CannotStart obstacle={start} onResolve={start === 'openElsewhere' ? takeOver : () => reloadApp(start)} />
        </LocaleProvider>
      )}
      <PlatformHosts />
    </>
  );
}

/** What another app shares is handled above the routes, which stay as they are. */
function Entries() {
  const isSharing = useSignal(onShareChange, shareEntry.isOpen);
  return (
    <>
      <RouterRoot />
      {isSharing && <ShareExtension />}
    </>
  );
}

function onShareChange(listener: () => void) {
  const subscriptions = [shareEntry.onOpen(listener), shareEntry.onClose(listener)];
  return {remove: () => subscriptions.forEach((subscription) => subscription.remove())};
}

async function openStorage(claim: {takeOver: boolean}): Promise<Start> {
  if (!hasSecureContext()) {
    return 'insecure';
  }
  try {
    if (!(await claimApp(claim))) {
      return 'openElsewhere';
    }
    // A new page is the sure end of this one's sockets, timers and databases. It finds the app open elsewhere.
    onClaimLost(() => reloadApp('Another tab has taken over'));
    warmUpSqlite();
    await openFiles();
    logFile.configure(LOG_FILES);
    return 'done';
  } catch (error) {
    logError('Opening the storage failed', error);
    return 'noStorage';
  }
}

async function waitForFonts() {
  try {
    await withTimeLimit(loadFonts(FONT_FILES), LONGEST_FONT_WAIT_MS);
  } catch (error) {
    logWarning('Starting without the fonts', error);
  }
}
