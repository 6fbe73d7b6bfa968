import {useRef, useState} from 'react';
import {defineMessages} from 'react-intl';

import {getExistingUserProfilesByIdWithFallback} from '@/actions/local/user';
import {fetchChannels, searchChannels} from '@/actions/remote/channel_listing';
import {fetchPeople, searchPeople, usernamesFirst} from '@/components/user/user_list/people';
import {ServerUserList} from '@/components/user/user_list/server_user_list';
import {General} from '@/constants/general';
import {Screens} from '@/constants/screens';
import {DATA_SOURCE_CHANNELS, DATA_SOURCE_DYNAMIC, DATA_SOURCE_USERS} from '@/constants/view';
import {getTeamIdOfChannel} from '@/database/queries/channel';
import {useServer, useServerUrl} from '@/database/server_context';
import {type SelectorOption, SettingsStore} from '@/managers/navigation/callbacks';
import type {RawUser} from '@/types/user';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';
import {usePages} from '@/utils/hooks/use_pages';
import {filterOptions} from '@/utils/message_attachment';
import {pageOf} from '@/utils/pages';
import {containsWords} from '@/utils/search_words';

import {ChoiceList} from './choice_list';
import {SelectorFrame} from './frame';
import {type Choosing, keyOf, usePicks} from './use_picks';

type Props = Choosing & {
  /** For the header. */
  title: string;
  /** 'users', 'channels' or 'dynamic'; anything else means `options`. */
  dataSource?: string;
  channelId?: string;
  options?: Partial<SelectorOption>[];
};

const messages = defineMessages({
  loadingChannels: {id: 'mobile.integration_selector.loading_channels', defaultMessage: 'Loading channels...'},
  loadingOptions: {id: 'mobile.integration_selector.loading_options', defaultMessage: 'Loading options...'},
});

/** The screen on which a drop-down field is filled. What is chosen goes to the callback in `SettingsStore`. */
export function IntegrationSelector(props: Props) {
  switch (props.dataSource) {
    case DATA_SOURCE_USERS:
      return <UserSelector {...props} />;
    case DATA_SOURCE_CHANNELS:
      return <ChannelSelector {...props} />;
    case DATA_SOURCE_DYNAMIC:
      return <DynamicSelector {...props} />;
    default:
      return <OptionSelector {...props} />;
  }
}

function UserSelector(props: Props) {
  const serverUrl = useServerUrl();
  const [term, setTerm] = useState('');
  const [stored, setStored] = useState<RawUser[]>([]);
  useFetchOnOpen(async () => {
    const users = await getExistingUserProfilesByIdWithFallback(serverUrl, [props.selected ?? []].flat());
    setStored([...users.values()]);
  });
  const picks = usePicks(props, stored);
  return (
    <SelectorFrame term={term} onTermChange={setTerm} picks={picks}>
      <ServerUserList
        term={term}
        selectedIds={picks.keys}
        maxSelected={Infinity}
        handleSelectProfile={picks.press}
        fetchFunction={(page) => fetchPeople(serverUrl, page)}
        searchFunction={(text) => searchPeople(serverUrl, text)}
        createFilter={usernamesFirst()}
        location={Screens.INTEGRATION_SELECTOR}
        testID='integration_selector.user_list'
      />
    </SelectorFrame>
  );
}

function ChannelSelector({channelId = '', ...props}: Props) {
  const {serverUrl, database} = useServer();
  const [term, setTerm] = useState('');
  const pages = usePages(async (page) => {
    const result = await fetchChannels(serverUrl, await getTeamIdOfChannel(database, channelId), page);
    return 'error' in result ? undefined : pageOf(result.channels);
  });
  const search = useDelayedSearch({
    term: term || undefined,
    waitMs: General.SEARCH_TIMEOUT_MILLISECONDS,
    async search(text) {
      const result = await searchChannels(serverUrl, text, await getTeamIdOfChannel(database, channelId), {
        isSearch: true,
      });
      return 'error' in result ? undefined : result.channels;
    },
  });
  const picks = usePicks(props, pages.items);
  const list = term
    ? {items: search.result ?? [], isLoading: search.isLoading, retry: search.hasFailed ? search.retry : undefined}
    : {
        items: pages.items,
        isLoading: pages.isLoading,
        onEndReached: pages.fetchMore,
        retry: pages.hasFailed ? pages.fetchMore : undefined,
      };
  return (
    <SelectorFrame term={term} onTermChange={setTerm} picks={picks}>
      <ChoiceList
        {...list}
        picks={picks}
        loadingText={messages.loadingChannels}
        testID='integration_selector.channel_list'
      />
    </SelectorFrame>
  );
}

function OptionSelector(props: Props) {
  const [term, setTerm] = useState('');
  const options = filterOptions(props.options) ?? [];
  const picks = usePicks(props, options);
  return (
    <SelectorFrame term={term} onTermChange={setTerm} picks={picks}>
      <ChoiceList
        items={options.filter(({text}) => containsWords([text], term))}
        isLoading={false}
        picks={picks}
        loadingText={messages.loadingOptions}
        testID='integration_selector.option_list'
      />
    </SelectorFrame>
  );
}

/**
 * The integration itself finds the options that fit the typed text, which it gets in lower case. `options` holds those
 * that are already chosen.
 */
function DynamicSelector(props: Props) {
  const [term, setTerm] = useState('');
  const allOptions = useRef<SelectorOption[]>([]);
  const [ask] = useState(SettingsStore.getIntegrationsDynamicOptionsCallback);
  const {result, isLoading, hasFailed, retry} = useDelayedSearch({
    term,
    waitMs: term ? General.SEARCH_TIMEOUT_MILLISECONDS : 0,
    async search(text) {
      const found = filterOptions(ask ? await ask(text.toLowerCase()) : props.options);
      if (text === '') {
        allOptions.current = found ?? [];
      }
      // Some integrations answer with all of their options, whatever is typed.
      const areAll = found?.map(keyOf).join() === allOptions.current.map(keyOf).join();
      return areAll ? found?.filter((option) => containsWords([option.text], text)) : found;
    },
  });
  const items = result ?? [];
  const picks = usePicks(props, [...items, ...(filterOptions(props.options) ?? [])]);
  return (
    <SelectorFrame term={term} onTermChange={setTerm} picks={picks}>
      <ChoiceList
        items={items}
        isLoading={isLoading}
        retry={hasFailed ? retry : undefined}
        picks={picks}
        loadingText={messages.loadingOptions}
        testID='integration_selector.option_list'
      />
    </SelectorFrame>
  );
}
