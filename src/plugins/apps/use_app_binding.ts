import {useIntl} from 'react-intl';

import {useServerUrl} from '@/database/server_context';
import type {AppBinding, AppCallResult, AppContext} from '@/types/app';

import {handleBindingClick, routeCallReply} from './calls';

/** Runs an entry of an app, and shows the answer. Texts go to the thread of `rootId`, or to the channel. */
export function useAppBinding(place: AppContext, rootId = place.root_id) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  return async (binding: AppBinding): Promise<AppCallResult> => {
    const context = {...place, app_id: binding.app_id, location: binding.location};
    const result = await handleBindingClick(serverUrl, binding, context, intl);
    await routeCallReply(serverUrl, 'error' in result ? result.error : result.data, context, intl, rootId);
    return result;
  };
}
