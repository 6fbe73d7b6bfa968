import {type ReactNode, useEffect, useState} from 'react';
import {type NativeSyntheticEvent, StyleSheet, View} from 'react-native';

import {LocaleProvider} from '@/components/providers/locale_provider';
import {ErrorBoundary} from '@/components/states/error_boundary';
import {NewerDataError} from '@/database/records/open';
import {openServersOnce} from '@/managers/launch/lifecycle';
import {restartApp} from '@/managers/launch/restart';
import {openStorage, openStorageOnceFree, type StorageOutcome, takeOverStorage} from '@/open_storage';
import {appState} from '@/platform/app_state';
import {PlatformHosts} from '@/platform/hosts';
import {RouterRoot} from '@/platform/router';
import {loadFonts} from '@/platform/runtime';
import {shareEntry} from '@/platform/share_entry';
import {useSignal} from '@/platform/signal';
import {CannotStart, type Obstacle} from '@/screens/cannot_start';
import {ShareExtension} from '@/share_extension';
import {FONT_FILES} from '@/theme/fonts';
import {startDetached} from '@/utils/detached';
import {emptyFunction} from '@/utils/functions';
import {notePressed, noteTyped} from '@/utils/hands';
import {DEFAULT_LOCALE, loadTranslation} from '@/utils/locale';
import {logWarning} from '@/utils/log';
import {withTimeLimit} from '@/utils/promises';

type Start = 'pending' | StorageOutcome;

const LONGEST_FONT_WAIT_MS = 2000;

// Android may mount the root again in a process that lives on.
let firstStart: Promise<Start> | undefined;

/** Android often opens a new window before it closes the old one, whose end would take from the new what both share. */
let lastWindowClosed = Promise.resolve();

/** Draws the routes once the app has its storage to itself, or else says what stands in the way. */
export function Root() {
  const [start, setStart] = useState<Start>('pending');

  useEffect(() => {
    firstStart ??= Promise.all([openStorageAndServers(), waitForFonts(), loadTranslation(DEFAULT_LOCALE)]).then(
      ([outcome]) => outcome,
    );
    const opened = Promise.all([firstStart, lastWindowClosed]).then(([outcome]) => setStart(outcome));
    startDetached(opened, 'Starting the app');
    let close = emptyFunction;
    lastWindowClosed = new Promise((resolve) => (close = resolve));
    return close;
  }, []);

  useEffect(() => {
    if (start === 'done') {
      openServersOnce().catch((error: unknown) =>
        setStart(error instanceof NewerDataError ? 'newerData' : 'noStorage'),
      );
    }
  }, [start]);

  function takeOver() {
    setStart('pending');
    startDetached(takeOverStorage().then(setStart), 'Starting the app');
  }

  if (start === 'pending') {
    return null;
  }
  const obstructedBy = (obstacle: Obstacle) => (
    <LocaleProvider>
      <CannotStart
        obstacle={obstacle}
        onResolve={obstacle === 'openElsewhere' ? takeOver : () => restartApp(obstacle)}
      />
    </LocaleProvider>
  );
  return (
    <>
      {start === 'done' ? (
        <ErrorBoundary fallback={() => obstructedBy('failed')}>
          <Entries>
            <RouterRoot />
          </Entries>
        </ErrorBoundary>
      ) : (
        obstructedBy(start)
      )}
      {start === 'openElsewhere' && <WaitInLine setStart={setStart} />}
      <PlatformHosts />
    </>
  );
}

/**
 * Starts the app when the other tab has closed, but only while the user is in this window. Otherwise it would take the
 * app from a window beside it that is being reloaded.
 */
function WaitInLine({setStart}: {setStart: (start: Start) => void}) {
  const isInFront = useSignal(appState.onWindowFocus, appState.hasWindowFocus);
  useEffect(() => {
    if (!isInFront) {
      return undefined;
    }
    const looking = new AbortController();
    const start = async () => (await openStorageOnceFree(looking.signal)) === 'done' && setStart('done');
    startDetached(start(), 'Starting again');
    return () => looking.abort();
  }, [isInFront, setStart]);
  return null;
}

/** A phone tells of presses and typing only through its views. A browser's window tells of more: see `watchHands`. */
const HANDS = {
  onTouchStart: notePressed,
  // Screen readers press without a touch.
  onClickCapture: notePressed,
  onSubmitEditing: notePressed,
  // A switch also reports a change, but without a text.
  onChange: ({nativeEvent}: NativeSyntheticEvent<{text?: string}>) => nativeEvent.text !== undefined && noteTyped(),
};

/**
 * What another app shares is shown above the routes, which stay as they are. The routes come as `children`, because
 * these are not drawn again when a share opens: the router would take that for a start of the app.
 */
function Entries({children}: {children: ReactNode}) {
  const isSharing = useSignal(onShareChange, shareEntry.isOpen);
  return (
    <>
      <View collapsable={false} style={styles.routes} aria-hidden={isSharing} {...HANDS}>
        {children}
      </View>
      {isSharing && <ShareExtension />}
    </>
  );
}

function onShareChange(listener: () => void) {
  const subscriptions = [shareEntry.onOpen(listener), shareEntry.onClose(listener)];
  return {remove: () => subscriptions.forEach((subscription) => subscription.remove())};
}

/** The databases open in a thread of their own, and have done so once the routes are drawn for the first time. */
async function openStorageAndServers() {
  const outcome = await openStorage();
  if (outcome === 'done') {
    startDetached(openServersOnce(), 'Opening the servers');
  }
  return outcome;
}

async function waitForFonts() {
  try {
    await withTimeLimit(loadFonts(FONT_FILES), LONGEST_FONT_WAIT_MS);
  } catch (error) {
    logWarning('Starting without the fonts', error);
  }
}

const styles = StyleSheet.create({routes: {flex: 1}});
