import {useState} from 'react';
import {useIntl} from 'react-intl';

import {Screens} from '@/constants/screens';
import {type SelectedItem, type SelectorOption, SettingsStore} from '@/managers/navigation/callbacks';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

import {getTextAndValueFromSelectedItem, useItemNames} from './selection';

export type SelectorProps = {
  /** 'users', 'channels' or 'dynamic'; if not given, the choices are `options`. */
  dataSource?: string;
  /** The choices are the channels of this channel's team. If not given, they are those of the current team. */
  channelId?: string;
  options?: SelectorOption[];
  getDynamicOptions?: (term: string) => Promise<SelectorOption[] | undefined>;
  /** If not given, the field shows what was picked last. */
  selected?: string | string[];
  /** Gets a list where `isMultiselect`. */
  onSelected?: (selection: SelectorOption | SelectorOption[]) => void;
  isMultiselect?: boolean;
  placeholder?: string;
};

/** Gives the text that a drop-down field shows, and a function that opens the screen on which the user chooses. */
export function useSelector({
  dataSource,
  channelId,
  options,
  selected,
  isMultiselect = false,
  ...props
}: SelectorProps) {
  const intl = useIntl();
  const title =
    props.placeholder || intl.formatMessage({id: 'mobile.action_menu.select', defaultMessage: 'Select an option'});

  // What a search has found is neither among the options nor stored, so its name is kept here.
  const [picked, setPicked] = useState<SelectorOption[]>([]);
  const values = selected === undefined ? picked.map(({value}) => value) : [selected].flat().filter(Boolean);
  const text = useItemNames(values, [...(options ?? []), ...picked], dataSource).join(', ');

  const select = useLatestCallback((selection?: SelectedItem | SelectedItem[]) => {
    if (selection) {
      const chosen = [selection].flat().map((item) => getTextAndValueFromSelectedItem(item, intl.locale));
      setPicked(chosen);
      props.onSelected?.(Array.isArray(selection) ? chosen : chosen[0]);
    }
  });

  const open = () => {
    SettingsStore.setIntegrationsSelectCallback(select);
    SettingsStore.setIntegrationsDynamicOptionsCallback(props.getDynamicOptions);
    navigateToScreen(Screens.INTEGRATION_SELECTOR, {dataSource, channelId, options, selected, title, isMultiselect});
  };

  return {text, title, open};
}
