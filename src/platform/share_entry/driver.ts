import {applicationId} from 'expo-application';
import {
  clearSharedPayloads,
  getResolvedSharedPayloadsAsync,
  getSharedPayloads,
  type ResolvedSharePayload,
  type SharePayload,
} from 'expo-sharing';
import {BackHandler, Linking} from 'react-native';

import {SHARE_LINK} from '@/constants/deep_link';
import {logWarning} from '@/utils/log';

import type {SharedItem, ShareEntryDriver} from './index';

const isOpen = () => getSharedPayloads().length > 0;
let hasLaunchedApp = isOpen();

export const driver: ShareEntryDriver = {
  isOpen,
  onOpen: (listener) => Linking.addEventListener('url', ({url}) => url.includes(SHARE_LINK) && listener()),
  async getSharedData() {
    const payloads = getSharedPayloads();

    // Texts are not resolved, since that would fetch a shared address.
    if (payloads.every(isText)) {
      return payloads.map(({value}) => ({isString: true, value}));
    }
    if (payloads.some(mayBeOurOwnFile)) {
      logWarning("A share that names the app's own files was refused.");
      return [];
    }
    return (await getResolvedSharedPayloadsAsync()).map(toFile);
  },
  clear: clearSharedPayloads,
  stepBack() {
    if (hasLaunchedApp) {
      hasLaunchedApp = false;
      BackHandler.exitApp();
    }
  },
};

/** A shared file can also be of the kind "text", so the kind does not tell. */
function isText({value, mimeType}: SharePayload): boolean {
  return mimeType === 'text/plain' && !value.startsWith('content:');
}

/** Resolving opens any address with our rights: another app could have our databases posted to a channel. */
function mayBeOurOwnFile({value}: SharePayload): boolean {
  const provider = value.match(/^content:\/\/([\w.@-]+)\//)?.[1];
  return !provider || provider.includes(applicationId ?? '');
}

function toFile({contentUri, originalName, contentMimeType, contentSize}: ResolvedSharePayload): SharedItem {
  return {
    value: decodeURIComponent(contentUri ?? '').replace(/^file:\/+/, 'file:///'),
    filename: originalName ?? undefined,
    extension: originalName?.match(/\.([^.]+)$/)?.[1],
    type: contentMimeType ?? undefined,
    size: contentSize ?? undefined,
  };
}
