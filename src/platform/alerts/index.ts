import type {ComponentType} from 'react';

import {logError} from '@/utils/log';

import type {Subscription} from '../types';
import {driver} from './driver';

export type AlertButton = {
  text: string;
  style?: 'default' | 'cancel' | 'destructive' | 'preferred';
  onPress?: () => void;
};

export type Alert = {title: string; message?: string; buttons: AlertButton[]; cancelable: boolean};

export interface AlertsDriver {
  /** Calls `onClosed` once, when the alert is gone. */
  showAlert(alert: Alert, onClosed: (pressed?: AlertButton) => void): void;
  /** Android has no way to do that: there the alert stays until it is answered. */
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
  {cancelable = false} = {},
): Subscription {
  const alert = {
    title,
    message,
    buttons: buttons?.length ? buttons : [{text: 'OK'}],
    cancelable,
  };
  queue.push(alert);
  if (queue.length === 1) {
    showFirst();
  }
  return {remove: () => takeBack(alert)};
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
