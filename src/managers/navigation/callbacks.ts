import type {ReactNode} from 'react';
import {useState} from 'react';

import type {Screens} from '@/constants/screens';
import type {Agent, RewriteRequest} from '@/types/agent';
import type {RawChannel} from '@/types/channel';
import type {PostPriority} from '@/types/post';
import type {RawTactoraRun} from '@/types/tactora';
import type {RawUser} from '@/types/user';
import {createHandover} from '@/utils/handover';

import {useBackNavigation} from './back';

/** Functions for the screen that opens next. They cannot travel among its props. */
export interface ScreenCallbacks {
  [Screens.AGENTS_REWRITE_OPTIONS]: (request: RewriteRequest) => void;
  [Screens.AGENTS_SELECTOR]: (agent: Agent) => void;
  [Screens.CHANNEL_SHARE]: () => void;
  [Screens.CUSTOM_STATUS_CLEAR_AFTER]: (choice: {duration: string; expiresAt?: string}) => void;
  [Screens.EMOJI_PICKER]: (emojiName: string) => void;
  [Screens.PDF_VIEWER]: (() => void) | undefined;
  [Screens.POST_PRIORITY_PICKER]: (priority: PostPriority) => void;
  [Screens.QX_BLOCKS_CONTENT]: () => ReactNode;
  [Screens.SCHEDULED_POST_OPTIONS]: (schedulingInfo: {scheduled_at: number}) => Promise<void>;
  [Screens.TABLE]: () => ReactNode;
  [Screens.TACTORAS_SELECT_DATE]: (dueDate?: number) => void;
  [Screens.TACTORAS_START_A_RUN]: (run: RawTactoraRun) => void;
  [Screens.TACTORA_ADD_CHECKLIST_ITEM]: (item: {title: string; description?: string}) => void;
  [Screens.TACTORA_EDIT_CHECKLIST_ITEM]: (changes: {title?: string; description?: string}) => void;
  [Screens.TACTORA_EDIT_COMMAND]: (command: string) => void;
  [Screens.TACTORA_RENAME_CHECKLIST]: (title: string) => void;
  [Screens.TACTORA_SELECT_USER]: {handleSelect: (user: {id: string}) => void; handleRemove?: () => void};
  [Screens.TEAM_SELECTOR_LIST]: (teamId: string) => void;
}

const left = createHandover<Partial<ScreenCallbacks>>();

/** Leaves a function for the screen, which is to be opened next. */
export function setCallback<Screen extends keyof ScreenCallbacks>(
  screen: Screen,
  callback: ScreenCallbacks[Screen],
): void {
  const entry: Partial<ScreenCallbacks> = {};
  entry[screen] = callback;
  left.set(entry);
}

export const removeCallback = left.remove;

export function getCallback<Screen extends keyof ScreenCallbacks>(screen: Screen) {
  return left.get()?.[screen];
}

/** For a screen that was opened with a callback: takes it when first drawn, and removes it when the user leaves. */
export function useCallbackScreen<Screen extends keyof ScreenCallbacks>(screen: Screen) {
  const [taken] = useState(left.get);
  useBackNavigation(() => left.removeIf(taken));
  return taken?.[screen];
}

export type SelectorOption = {text: string; value: string};

/** What the integration selector hands back, one or a list. */
export type SelectedItem = SelectorOption | RawUser | RawChannel;

const timezone = createHandover<(zone: string) => void>();
const select = createHandover<(selection?: SelectedItem | SelectedItem[]) => void>();
/** The function gives undefined when the options could not be fetched. */
const dynamicOptions = createHandover<(term: string) => Promise<SelectorOption[] | undefined>>();

/** Functions for the time-zone list and for the integration selector, which gets two. */
export const SettingsStore = {
  /** Called with the zone that the user has chosen by hand. */
  setUpdateAutomaticTimezoneCallback: timezone.set,
  getUpdateAutomaticTimezoneCallback: timezone.get,
  removeUpdateAutomaticTimezoneCallback: timezone.remove,

  setIntegrationsSelectCallback: select.set,
  getIntegrationsSelectCallback: select.get,
  removeIntegrationsSelectCallback: select.remove,

  setIntegrationsDynamicOptionsCallback: dynamicOptions.set,
  getIntegrationsDynamicOptionsCallback: dynamicOptions.get,
  removeIntegrationsDynamicOptionsCallback: dynamicOptions.remove,
};
