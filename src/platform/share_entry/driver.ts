import {applicationId} from 'expo-application';
import {clearSharedPayloads, getSharedPayloads, type SharePayload} from 'expo-sharing';
import {BackHandler, Linking} from 'react-native';

import {SHARE_LINK} from '@/constants/deep_links';
import {deviceBridge} from '@/platform/device_bridge';
import {createSignal} from '@/platform/signal';
import {startDetached} from '@/utils/detached';

import type {SharedItem, ShareEntryDriver} from './index';

const opened = createSignal('share opened');
const hasPayloads = () => getSharedPayloads().length > 0;
let hasLaunchedApp = hasPayloads();

/** Some shares hold neither a text nor a file. Only the link tells of them. */
let isEmpty = false;

async function noticeFirstShare() {
  noticeShare(await Linking.getInitialURL());
}

function noticeShare(url: string | null) {
  if (url?.includes(SHARE_LINK)) {
    isEmpty = !hasPayloads();
    opened.emit();
  }
}
Linking.addEventListener('url', ({url}) => noticeShare(url));
if (!hasLaunchedApp) {
  startDetached(noticeFirstShare(), 'Asking for an empty share');
}

export const driver: ShareEntryDriver = {
  isOpen: () => isEmpty || hasPayloads(),
  onOpen: opened.on,
  async getSharedData() {
    const payloads = getSharedPayloads();
    if (payloads.length === 0) {
      throw new Error('The share is empty.');
    }

    // Texts are not resolved, since that would fetch a shared address.
    if (payloads.every(isText)) {
      return payloads.map(({value}) => ({isString: true, value}));
    }
    if (payloads.some(mayBeOurOwnFile)) {
      throw new Error("A share that could name the app's own files was refused.");
    }
    const text = deviceBridge?.getSharedText();
    const files = payloads.map(describeFile);
    return text ? [{isString: true, value: text}, ...files] : files;
  },
  clear() {
    isEmpty = false;
    clearSharedPayloads();
  },
  stepBack() {
    if (hasLaunchedApp) {
      hasLaunchedApp = false;
      BackHandler.exitApp();
    }
  },
};

/** A shared file can also be of the kind "text", so the kind does not tell. */
function isText({value, mimeType}: SharePayload): boolean {
  return mimeType === 'text/plain' && !/^content:/i.test(value);
}

/** Resolving opens any address with our rights: another app could have our databases posted to a channel. */
function mayBeOurOwnFile({value}: SharePayload): boolean {
  const provider = value.toLowerCase().match(/^content:\/\/([\w.@-]+)\//)?.[1];
  return !provider || provider.includes((applicationId ?? '').toLowerCase());
}

/** The library would also copy the files, on the one thread that starts all requests. */
function describeFile({value, mimeType}: SharePayload): SharedItem {
  const filename = deviceBridge?.nameOf(value);
  return {value, filename, extension: filename?.match(/\.([^.]+)$/)?.[1], type: mimeType};
}
