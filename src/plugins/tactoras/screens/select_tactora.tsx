import {useState} from 'react';
import {defineMessages, useIntl, type MessageDescriptor} from 'react-intl';
import {SectionList, Text, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {switchToChannelById} from '@/actions/remote/channel_switch';
import {useFriendlyDate} from '@/components/dates/friendly_date';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {SearchBar} from '@/components/search/search_bar';
import {LoadFailed} from '@/components/states/load_failed';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {General} from '@/constants/general';
import {Screens} from '@/constants/screens';
import {LIST_COLUMN} from '@/constants/view';
import {useObservedAll} from '@/database/hooks';
import {observeCurrentTeamId, observeCurrentUserId} from '@/database/queries/system';
import {useServer, useServerUrl} from '@/database/server_context';
import {navigateToRoot} from '@/managers/navigation/navigate';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {RawTactora, RawTactoraRun} from '@/types/tactora';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';
import {usePages} from '@/utils/hooks/use_pages';

import {goToStartARun, goToTactoraRun} from '../navigation';
import {queryTactoraRunsPerChannel} from '../queries';
import {fetchTactoras} from '../run_actions';

const titles = defineMessages({
  inChannel: {id: 'tactoras.select_tactora.in_this_channel', defaultMessage: 'In This Channel'},
  own: {id: 'tactoras.select_tactora.your_tactoras', defaultMessage: 'Your Tactoras'},
  others: {id: 'tactoras.select_tactora.other_tactoras', defaultMessage: 'Other Tactoras'},
});

/** Picks the template of a new run. */
export function SelectTactora({channelId}: PropsOf<typeof Screens.TACTORAS_SELECT_TACTORA>) {
  const {database} = useServer();
  const facts = useObservedAll(
    () => ({
      teamId: observeCurrentTeamId(database),
      userId: observeCurrentUserId(database),
      runs: queryTactoraRunsPerChannel(database, channelId).observe(),
    }),
    [database, channelId],
  );
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={LIST_COLUMN} testID='tactoras_select_tactora.screen'>
      {facts && (
        <Picker
          key={facts.teamId}
          teamId={facts.teamId}
          userId={facts.userId}
          usedIds={new Set(facts.runs.map(({tactoraId}) => tactoraId))}
          channelId={channelId}
        />
      )}
    </SafeAreaView>
  );
}

type PickerProps = {teamId: string; userId: string; usedIds: ReadonlySet<string>; channelId: string};

function Picker({teamId, userId, usedIds, channelId}: PickerProps) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const [term, setTerm] = useState('');
  const pages = usePages(async (page) => {
    const result = await fetchTactoras(serverUrl, {team_id: teamId, page});
    return 'error' in result ? undefined : {items: result.data.items, hasMore: result.data.has_more};
  });
  const search = useDelayedSearch({
    term: term || undefined,
    waitMs: General.SEARCH_TIMEOUT_MILLISECONDS,
    async search(text) {
      const result = await fetchTactoras(serverUrl, {team_id: teamId, search_term: text, sort: 'last_run_at'});
      return 'error' in result ? undefined : result.data.items;
    },
  });
  const start = (tactora: RawTactora) => goToStartARun((run) => openNewRun(serverUrl, run), {tactora, channelId});

  const sections = term ? [{key: 'found', data: search.result ?? []}] : inSections(pages.items, usedIds, userId);
  const {isLoading, hasFailed} = term ? search : pages;
  const isEmpty = sections.every(({data}) => data.length === 0);
  return (
    <>
      <SearchBar
        value={term}
        onChangeText={setTerm}
        onCancel={() => setTerm('')}
        autoCapitalize='none'
        showLoading={Boolean(term) && isLoading}
        containerStyle={styles.field}
        testID='tactoras.select_tactora.search_bar'
      />
      {isEmpty && hasFailed && !isLoading ? (
        <LoadFailed onRetry={term ? search.retry : pages.fetchMore} />
      ) : (
        <SectionList<RawTactora, Section>
          sections={isEmpty ? [] : sections}
          keyExtractor={({id}) => id}
          renderItem={({item}) => <TactoraRow tactora={item} onPress={start} />}
          renderSectionHeader={({section: {title}}) =>
            title ? (
              <Text role='heading' style={styles.section}>
                {intl.formatMessage(title)}
              </Text>
            ) : null
          }
          stickySectionHeadersEnabled={false}
          onEndReached={() => !term && pages.fetchMore()}
          ListEmptyComponent={isLoading ? null : <NoResults />}
          ListFooterComponent={isLoading ? <Loading size='large' containerStyle={styles.loading} /> : null}
          keyboardShouldPersistTaps='handled'
          keyboardDismissMode='on-drag'
          testID='tactoras.select_tactora.list'
        />
      )}
    </>
  );
}

type Section = {key: string; title?: MessageDescriptor; data: readonly RawTactora[]};

/** Each template appears only in the first section that it fits. */
function inSections(tactoras: readonly RawTactora[], usedIds: ReadonlySet<string>, userId: string): Section[] {
  const sectionOf = ({id, members}: RawTactora) => {
    if (usedIds.has(id)) {
      return 'inChannel';
    }
    return members?.some((member) => member.user_id === userId) ? 'own' : 'others';
  };
  return (['inChannel', 'own', 'others'] as const)
    .map((key) => ({key, title: titles[key], data: tactoras.filter((tactora) => sectionOf(tactora) === key)}))
    .filter(({data}) => data.length > 0);
}

/** Opens the run above its channel, from wherever it was created. */
async function openNewRun(serverUrl: string, run: RawTactoraRun) {
  await navigateToRoot();
  await switchToChannelById(serverUrl, run.channel_id);
  goToTactoraRun(run.id);
}

function TactoraRow({tactora, onPress}: {tactora: RawTactora; onPress: (tactora: RawTactora) => void}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {last_run_at: lastRunAt, active_runs: count} = tactora;
  const time = useFriendlyDate(lastRunAt);
  const usage = lastRunAt
    ? intl.formatMessage({id: 'tactoras.row.last_used', defaultMessage: 'Last used {time}'}, {time})
    : intl.formatMessage({id: 'tactoras.row.never_used', defaultMessage: 'Never used'});
  const runs = count
    ? intl.formatMessage(
        {
          id: 'tactoras.row.runs',
          defaultMessage: '{count} {count, plural, one {checklist} other {checklists}} in progress',
        },
        {count},
      )
    : intl.formatMessage({id: 'tactoras.row.no_runs', defaultMessage: 'No checklists in progress'});
  return (
    <TouchFeedback litOnHover onPress={() => onPress(tactora)} style={styles.row} testID={`tactora_row.${tactora.id}`}>
      <VimbraIcon name={tactora.public ? 'book-outline' : 'book-lock-outline'} size={24} style={styles.icon} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.title}>
          {tactora.title}
        </Text>
        <Text style={styles.status}>{`${usage} • ${runs}`}</Text>
      </View>
    </TouchFeedback>
  );
}

function NoResults() {
  return (
    <FormattedText
      id='tactoras.create_run.select_tactora.no_results'
      defaultMessage='No Results'
      style={getStyles(useTheme()).noResults}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  field: {margin: 12},
  loading: {padding: 24},
  section: {
    ...typography('Body', 75, 'SemiBold'),
    paddingHorizontal: 20,
    paddingTop: 16,
    paddingBottom: 8,
    textTransform: 'uppercase',
    color: dimmedColor(theme),
  },
  row: {flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 20, paddingVertical: 10},
  icon: {color: dimmedColor(theme)},
  texts: {flex: 1},
  title: {...typography('Body', 200), color: theme.centerChannelColor},
  status: {...typography('Body', 75), color: dimmedColor(theme)},
  noResults: {
    ...typography('Body', 200),
    padding: 24,
    textAlign: 'center',
    color: dimmedColor(theme),
  },
}));
