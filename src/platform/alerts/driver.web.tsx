import {StyleSheet, Text, View} from 'react-native';

import {Dialog, DIALOG_FONT} from '@/platform/dialog';
import {createFact, useSignal} from '@/platform/signal';

import type {Alert, AlertButton, AlertsDriver} from '.';

type OpenAlert = {key: number; alert: Alert; close: (pressed?: AlertButton) => void};

const TOAST_MS = 2000;

const openAlert = createFact<OpenAlert | undefined>('alert', undefined);
const toast = createFact('toast', '');
let alertCount = 0;
let toastTimer: ReturnType<typeof setTimeout> | undefined;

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
    return (
      <>
        {open && <AlertDialog key={open.key} alert={open.alert} close={open.close} />}
        {text !== '' && <Toast text={text} />}
      </>
    );
  },
};

function AlertDialog({alert, close}: Omit<OpenAlert, 'key'>) {
  return (
    <Dialog
      title={alert.title}
      message={alert.message}
      buttons={alert.buttons.map((button) => ({...button, onPress: () => close(button)}))}
      onCancel={alert.cancelable ? () => close() : undefined}
    />
  );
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
