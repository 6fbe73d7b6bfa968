import {oneSlot} from '@/utils/one_slot';

export type SelectorOption = {text: string; value: string};

const timezone = oneSlot<(zone: string) => void>();
const select = oneSlot<(selection: unknown) => void>();
const dynamicOptions = oneSlot<(term: string) => Promise<SelectorOption[] | undefined>>();

/** How the time-zone list and the integration selector reach the screen that opened them. */
export const SettingsStore = {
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
