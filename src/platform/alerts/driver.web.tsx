import {Dialog} from '@/platform/dialog';
import {createFact, useSignal} from '@/platform/signal';

import type {Alert, AlertButton, AlertsDriver} from '.';

type OpenAlert = {key: number; alert: Alert; close: (pressed?: AlertButton) => void};

const openAlert = createFact<OpenAlert | undefined>('alert', undefined);
let alertCount = 0;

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
  // The app's only toast tells how to leave it by the back key, which a browser does at once.
  showToast() {},
  Host() {
    const open = useSignal(openAlert.onChange, openAlert.get);
    return open && <AlertDialog key={open.key} alert={open.alert} close={open.close} />;
  },
};

function AlertDialog({alert, close}: Omit<OpenAlert, 'key'>) {
  return (
    <Dialog
      title={alert.title}
      message={alert.message}
      buttons={alert.buttons.map((button) => ({...button, onPress: () => close(button)}))}
      onCancel={alert.cancelable ? () => close() : undefined}
      opensItself={alert.opensItself}
    />
  );
}
