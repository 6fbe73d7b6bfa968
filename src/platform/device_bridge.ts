import {requireOptionalNativeModule} from 'expo';

import type {Subscription} from './types';

/** Our own Kotlin module, `modules/device_bridge`. */
type DeviceBridge = {
  getManagedConfig(): Record<string, string>;
  addListener(event: 'onManagedConfigChanged', listener: (config: Record<string, string>) => void): Subscription;

  /** Blocks screenshots, and hides the app in the task list. */
  blockCapture(isBlocked: boolean): void;

  /** Also resolves while the app is in the background, where JavaScript's timers stop. */
  wait(ms: number): Promise<void>;
  startCallService(
    notice: Record<'channelId' | 'channelName' | 'channelDescription' | 'title' | 'text', string>,
  ): Promise<void>;
  stopCallService(): Promise<void>;

  /** Lets a screen reader go through an inverted list from above. Fails until the system has mounted the list. */
  readTurnedList(tag: number): Promise<void>;

  /** Asks the user for a place and a name, and copies the file there; nothing if they give none. */
  saveCopy(path: string): Promise<void>;

  /** Copies what another app offers at an address into a new file. */
  copyFrom(address: string, path: string): Promise<void>;

  /** Scripts that start anew in the same window are not given again the link that has opened it. */
  forgetLink(): void;

  /** The words that another app has shared along with files. */
  getSharedText(): string | null;

  /** The texts and rules, as JSON, by which its NoticeService shows the pushes of each server. */
  setNoticeTexts(servers: string): void;
};

/** For Android drivers only. Absent in a build that was made without the module. */
export const deviceBridge = requireOptionalNativeModule<DeviceBridge>('DeviceBridge') ?? undefined;
