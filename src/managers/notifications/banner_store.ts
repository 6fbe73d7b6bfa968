import type {NotificationWithData} from '@/types/notification';
import {onServerForgotten} from '@/utils/server_memory';
import {createStore} from '@/utils/store';

export type Banner = {notification: NotificationWithData; serverUrl: string; serverName?: string};

const banner = createStore<Banner | undefined>(undefined);

/** The banner on screen. A newer one replaces it. */
export const InAppNotificationStore = {
  show: (notification: NotificationWithData, serverUrl: string, serverName?: string) =>
    banner.set({notification, serverUrl, serverName}),
  dismiss: () => banner.set(undefined),
  getState: banner.get,
};

export const useBanner = banner.useValue;

onServerForgotten((serverUrl) => {
  if (banner.get()?.serverUrl === serverUrl) {
    banner.set(undefined);
  }
});
