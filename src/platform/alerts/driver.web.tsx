import {useEffect, useState} from 'react';
import {StyleSheet, Text, View} from 'react-native';

import {Dialog, DIALOG_FONT} from '@/platform/dialog';
import {createFact, useSignal} from '@/platform/signal';

import type {Alert, AlertButton, AlertsDriver} from '.';

type OpenAlert = {key: number; alert: Alert; close: (pressed?: AlertButton) => void};

const TOAST_MS = 2000;
/** Who pauses for so long can be shown an alert. */
const REST_MS = 2000;
const LOOK_MS = 200;
/** These keys and any press end the writing: an alert that answers them shows at once. */
const ENDING_KEYS = ['Enter', 'Escape', 'Tab'];

const openAlert = createFact<OpenAlert | undefined>('alert', undefined);
const toast = createFact('toast', '');
let alertCount = 0;
let toastTimer: ReturnType<typeof setTimeout> | undefined;
let isWriting = false;
let typedAt = 0;

export const driver: AlertsDriver = {
  showAlert(alert, onClosed) {
    const key = ++alertCount;
    const close = (pressed?: AlertButton) => {
      if (openAlert.get()?.key === key) {
        openAlert.set(undefined);
        onClosed(pressed);
      }
    };
    openAlert.set({key, alert, close});
  },
  closeAlert: () => openAlert.get()?.close(),
  showToast(text) {
    toast.set(text);
    clearTimeout(toastTimer);
    toastTimer = setTimeout(() => toast.set(''), TOAST_MS);
  },
  Host() {
    const open = useSignal(openAlert.onChange, openAlert.get);
    const text = useSignal(toast.onChange, toast.get);
    useEffect(watchTyping, []);
    return (
      <>
        {open && <AlertDialog key={open.key} alert={open.alert} close={open.close} />}
        {text !== '' && <Toast text={text} />}
      </>
    );
  },
};

/**
 * An alert that comes by itself in the middle of a sentence would take the rest, and the next one. Nobody knows here which
 * alerts do. Whoever does know waits for `whenTypingRests`, as phones have nothing else.
 */
function AlertDialog({alert, close}: Omit<OpenAlert, 'key'>) {
  const [isDue, setIsDue] = useState(() => !isWriting || hasTypingRested());
  useEffect(() => {
    const timer = isDue ? undefined : setInterval(() => setIsDue(hasTypingRested()), LOOK_MS);
    return () => clearInterval(timer);
  }, [isDue]);
  return (
    isDue && (
      <Dialog
        title={alert.title}
        message={alert.message}
        buttons={alert.buttons.map((button) => ({...button, onPress: () => close(button)}))}
        onCancel={alert.cancelable ? () => close() : undefined}
      />
    )
  );
}

const hasTypingRested = () => Date.now() - typedAt > REST_MS;

function watchTyping() {
  const listening = new AbortController();
  const options = {capture: true, signal: listening.signal};
  const endWriting = () => (isWriting = false);
  const noteTyped = (event: Event) => {
    // Fields for files and dates give plain events.
    if (event instanceof InputEvent) {
      isWriting = true;
      typedAt = Date.now();
    }
  };
  window.addEventListener('input', noteTyped, options);
  window.addEventListener('keydown', ({key}) => ENDING_KEYS.includes(key) && endWriting(), options);
  window.addEventListener('pointerdown', endWriting, options);
  return () => listening.abort();
}

function Toast({text}: {text: string}) {
  return (
    <View style={styles.row} role='status'>
      <Text style={styles.toast}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {position: 'absolute', left: 0, right: 0, bottom: 80, alignItems: 'center', pointerEvents: 'none'},
  toast: {
    maxWidth: '85%',
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderRadius: 24,
    backgroundColor: '#34373f',
    color: '#ffffff',
    fontFamily: DIALOG_FONT,
    fontSize: 14,
  },
});
