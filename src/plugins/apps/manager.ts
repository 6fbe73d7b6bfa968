/*
 * Lets callers await a refresh of app bindings, which resolves without doing anything.
 */
import type {RequestGroupLabel} from '@/client/rest/request_options';

// Not built yet.
export const AppsManager = {
  async refreshAppBindings(_serverUrl: string, _groupLabel?: RequestGroupLabel): Promise<void> {},
};
