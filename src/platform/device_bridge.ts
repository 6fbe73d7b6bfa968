import {requireOptionalNativeModule} from 'expo';

import type {Subscription} from './types';

type BridgeEvents = {
  onManagedConfigChanged: Record<string, string>;
  /** Tells only of fields that `watchField` has been given. */
  onFilesPasted: {tag: number; addresses: string[]};
  /** Enter was pressed on a keyboard with keys. */
  onEnter: object;
};

/** Our own Kotlin module, `modules/device_bridge`. */
type DeviceBridge = {
  getManagedConfig(): Record<string, string>;
  addListener<Name extends keyof BridgeEvents>(
    event: Name,
    listener: (payload: BridgeEvents[Name]) => void,
  ): Subscription;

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

  /**
   * Reports files that are pasted into a text field, or come from the keyboard. Fails until the system has mounted it.
   */
  watchField(tag: number, sendsByEnter: boolean): Promise<void>;

  /** Asks the user for a place and a name, and copies the file there; nothing if they give none. */
  saveCopy(path: string): Promise<void>;

  /** The name of a file that another app offers at an address. */
  nameOf(address: string): string;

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
