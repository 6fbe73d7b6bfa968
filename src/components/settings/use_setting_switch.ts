import {type MessageDescriptor, useIntl} from 'react-intl';

import type {ActionResult} from '@/actions/frame';
import {alertErrorWithFallback} from '@/managers/alerts';

type Setting = {
  /** What was chosen last, also while that is on its way to the server: see `createChangeable`. */
  selected: boolean;
  send: (isOn: boolean) => Promise<ActionResult>;
  /** The message for an error that has no useful text of its own. It may contain `{displayName}`. */
  fallback: MessageDescriptor;
  displayName: string;
};

/** A switch that sends its change at once, and says so when the server refuses it. */
export function useSettingSwitch({selected, send, fallback, displayName}: Setting) {
  const intl = useIntl();
  async function action(isOn: boolean) {
    const result = await send(isOn);
    if ('error' in result) {
      alertErrorWithFallback(intl, result.error, fallback, {displayName});
    }
  }
  return {selected, action};
}
