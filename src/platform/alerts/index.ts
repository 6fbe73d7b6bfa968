import type {ComponentType} from 'react';
import {of} from 'rxjs';

import {handsRest$, isTyping} from '@/utils/hands';
import {logError} from '@/utils/log';

import type {Subscription} from '../types';
import {driver} from './driver';

export type AlertButton = {
  text: string;
  style?: 'default' | 'cancel' | 'destructive' | 'preferred';
  onPress?: () => void;
};

export type Alert = {
  title: string;
  message?: string;
  buttons: AlertButton[];
  cancelable: boolean;
  /** Opens at any moment, and not at a press. */
  opensItself: boolean;
};

export type AlertOptions = {
  cancelable?: boolean;
  /**
   * By default, an alert opens at once, or after the sentence that somebody is typing, since it would swallow the rest.
   * One that opens `unasked` also waits for a pause between presses. `atOnce` is for an alert that tells why the page
   * closes: it keeps the rest of the sentence out of the next page.
   */
  opens?: 'unasked' | 'atOnce';
};

export interface AlertsDriver {
  /** Calls `onClosed` once, when the alert is gone. */
  showAlert(alert: Alert, onClosed: (pressed?: AlertButton) => void): void;
  /** Closes the open alert. Android has no way to do so: there it stays until it is answered. */
  closeAlert(): void;
  showToast: (text: string) => void;
  Host: ComponentType;
}

// Only the first alert is on the screen. Android would close it if the second one opened.
const queue: Alert[] = [];

/** At most three buttons; without any, one "OK". A button's `onPress` runs when the alert is gone. */
export function showAlert(
  title: string,
  message?: string,
  buttons?: AlertButton[],
  {cancelable = false, opens}: AlertOptions = {},
): Subscription {
  const alert = {
    title,
    message,
    buttons: buttons?.length ? buttons : [{text: 'OK'}],
    cancelable,
    opensItself: opens !== undefined || isTyping(),
  };
  const mustWait = opens === 'unasked' || (opens !== 'atOnce' && isTyping());
  const opening = (mustWait ? handsRest$ : of(true)).subscribe(() => {
    if (queue.push(alert) === 1) {
      showFirst();
    }
  });
  return {
    remove() {
      opening.unsubscribe();
      takeBack(alert);
    },
  };
}

export const showToast = driver.showToast;

export const AlertsHost = driver.Host;

function takeBack(alert: Alert) {
  const place = queue.indexOf(alert);
  if (place === 0) {
    driver.closeAlert();
  } else if (place > 0) {
    queue.splice(place, 1);
  }
}

function showFirst() {
  const [alert] = queue;
  driver.showAlert(alert, (pressed) => {
    try {
      pressed?.onPress?.();
    } catch (error) {
      logError('The answer to an alert failed', error);
    }
    queue.shift();
    if (queue.length > 0) {
      showFirst();
    }
  });
}
