import type {Alert, AlertButton, AlertsDriver} from '.';

let open: {alert: Alert; onClosed(pressed?: AlertButton): void} | undefined;
let toasts: string[] = [];

function close(pressed?: AlertButton) {
  const closed = open;
  open = undefined;
  closed?.onClosed(pressed);
}

export const driver: AlertsDriver = {
  showAlert(alert, onClosed) {
    open = {alert, onClosed};
  },
  closeAlert: () => close(),
  showToast: (text) => toasts.push(text),
  Host: () => null,
};

export const control = {
  current: () => open?.alert,
  toasts: () => toasts,
  press(text: string) {
    const button = open?.alert.buttons.find((candidate) => candidate.text === text);
    if (!button) {
      throw new Error(`No button "${text}" in ${open ? `the alert "${open.alert.title}"` : 'sight: no alert is open'}`);
    }
    close(button);
  },
  /** A press beside the alert. */
  dismiss() {
    if (open?.alert.cancelable) {
      close();
    }
  },
  reset() {
    // Closes with a button that does nothing, so that no caller of an earlier test gets an answer.
    while (open) {
      close({text: ''});
    }
    toasts = [];
  },
};
