import type {RawChannel} from '@/types/channel';
import type {RawUser} from '@/types/user';
import {createHandover} from '@/utils/handover';

export type SelectorOption = {text: string; value: string};

/** What the integration selector hands back, one or a list. */
export type SelectedItem = SelectorOption | RawUser | RawChannel;

const timezone = createHandover<(zone: string) => void>();
const select = createHandover<(selection?: SelectedItem | SelectedItem[]) => void>();
/** The function gives undefined when the options could not be fetched. */
const dynamicOptions = createHandover<(term: string) => Promise<SelectorOption[] | undefined>>();

/**
 * How the time-zone list and the integration selector reach the screen that opened them. For every other screen there is
 * `callbacks.ts`.
 */
export const SettingsStore = {
  /** It hands back the zone that was chosen by hand. */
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
