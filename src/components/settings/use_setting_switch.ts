import {type MessageDescriptor, useIntl} from 'react-intl';

import {alertErrorWithFallback} from '@/managers/alerts';
import {useGivenState} from '@/utils/hooks/use_given_state';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

type Setting = {
  stored: boolean;
  /** Sends the change to the server. Like an action, it returns a record with an `error` if it fails. */
  send: (isOn: boolean) => Promise<object>;
  /** The message for an error that has no useful text of its own. It may contain `{displayName}`. */
  fallback: MessageDescriptor;
  displayName: string;
};

/** A switch that moves at once, goes back when the server refuses, and follows what is changed elsewhere. */
export function useSettingSwitch({stored, send, fallback, displayName}: Setting) {
  const intl = useIntl();
  const [selected, setSelected] = useGivenState(stored);
  const [action] = useOneAtATime(async (isOn: boolean) => {
    setSelected(isOn);
    const result = await send(isOn);
    if ('error' in result) {
      setSelected(!isOn);
      alertErrorWithFallback(intl, result.error, fallback, {displayName});
    }
  });
  return {selected, action};
}
