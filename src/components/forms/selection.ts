import {useEffect, useState} from 'react';
import {useIntl, type IntlShape} from 'react-intl';

import {fetchChannelById} from '@/actions/remote/channel';
import {DATA_SOURCE_CHANNELS, DATA_SOURCE_USERS} from '@/constants/view';
import {getChannelById} from '@/database/queries/channel';
import {getUserById} from '@/database/queries/user';
import {type Server, useServer} from '@/database/server_context';
import type {SelectedItem, SelectorOption} from '@/managers/navigation/callbacks';
import {startDetached} from '@/utils/detached';
import {displayUsername} from '@/utils/user';

export function getTextAndValueFromSelectedItem(item: SelectedItem, locale: string): SelectorOption {
  if ('username' in item) {
    return {text: displayUsername(item, locale), value: item.id};
  }
  return 'display_name' in item ? {text: item.display_name, value: item.id} : item;
}

/** The names of the values, in their order. Users and channels that are not among `known` are looked up. */
export function useItemNames(values: string[], known: SelectorOption[], dataSource?: string): string[] {
  const intl = useIntl();
  const server = useServer();
  const [found, setFound] = useState<SelectorOption[]>([]);
  const nameOf = (value: string) => [...known, ...found].find((option) => option.value === value)?.text;

  const hasIds = dataSource === DATA_SOURCE_USERS || dataSource === DATA_SOURCE_CHANNELS;
  const unnamedId = hasIds ? values.find((value) => nameOf(value) === undefined) : undefined;
  useEffect(() => {
    if (unnamedId) {
      const remember = (text: string) => setFound((before) => [...before, {text, value: unnamedId}]);
      startDetached(getItemName(server, unnamedId, intl, dataSource).then(remember), 'Naming a chosen item');
    }
  }, [server, unnamedId, intl, dataSource]);

  return values.flatMap((value) => nameOf(value) || []);
}

async function getItemName({serverUrl, database}: Server, id: string, intl: IntlShape, dataSource?: string) {
  if (dataSource === DATA_SOURCE_USERS) {
    return displayUsername(await getUserById(database, id), intl.locale);
  }
  const stored = await getChannelById(database, id);
  if (stored?.displayName) {
    return stored.displayName;
  }
  const fetched = await fetchChannelById(serverUrl, id);
  const name = 'error' in fetched ? '' : fetched.channel.display_name;
  return name || intl.formatMessage({id: 'autocomplete_selector.unknown_channel', defaultMessage: 'Unknown channel'});
}
