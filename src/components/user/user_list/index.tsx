import {useMemo} from 'react';
import {useIntl} from 'react-intl';
import {FlatList, SectionList, Text} from 'react-native';

import {storeProfile} from '@/actions/local/user';
import {Loading, LoadingView} from '@/components/states/loading';
import {NoResultsWithTerm} from '@/components/states/no_results_with_term';
import {General} from '@/constants/general';
import type {ScreenName} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {openUserProfile} from '@/managers/navigation/openers';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';
import type {RawUser} from '@/types/user';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

import {UserListRow} from './row';
import {createProfiles, createProfilesSections, type Membership, type Profile, type UserListSection} from './sections';

export type UserListProps = {
  profiles: readonly RawUser[];
  channelMembers?: readonly Membership[];
  selectedIds: ReadonlySet<string>;
  /** Also called for a dimmed row, so that the caller can explain why it is dimmed. */
  handleSelectProfile: (user: RawUser) => void;
  fetchMore?: () => void;
  loading: boolean;
  manageMode?: boolean;
  showManageMode?: boolean;
  term: string;
  /** The screen from which a profile is opened. */
  location: ScreenName;
  /** How many people can be picked. Once they are, the other rows are dimmed. */
  maxSelected?: number;
  customSection?: (profiles: readonly RawUser[]) => UserListSection[];
  testID: string;
};

/** A list of people to pick from. It has sections, unless a search term is typed. A long press opens a profile. */
export function UserList({
  profiles,
  channelMembers,
  customSection,
  selectedIds,
  term,
  loading,
  testID,
  ...props
}: UserListProps) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const onPress = useLatestCallback(props.handleSelectProfile);
  const onLongPress = useOpenProfile(props.location);
  const sections = useMemo(
    () => customSection?.(profiles) ?? createProfilesSections(intl, profiles, channelMembers),
    [customSection, intl, profiles, channelMembers],
  );

  const renderRow = (user: Profile, highlight = false) => (
    <UserListRow
      user={user}
      highlight={highlight}
      selected={selectedIds.has(user.id)}
      selectable={props.manageMode || selectedIds.size < (props.maxSelected ?? General.MAX_USERS_IN_GM)}
      manageMode={props.manageMode}
      showManageMode={props.showManageMode}
      onPress={onPress}
      onLongPress={onLongPress}
      testID={`${testID}.user_item`}
    />
  );
  const list = {
    keyboardShouldPersistTaps: 'always',
    keyboardDismissMode: 'on-drag',
    initialNumToRender: 15,
    maxToRenderPerBatch: 16,
    contentContainerStyle: styles.content,
    ListEmptyComponent: loading ? <LoadingView /> : null,
    ListFooterComponent:
      loading && profiles.length > 0 ? <Loading size='large' containerStyle={styles.loading} /> : null,
  } as const;

  return term ? (
    <FlatList
      {...list}
      data={createProfiles(profiles, channelMembers)}
      renderItem={({item}) => renderRow(item)}
      ListEmptyComponent={loading ? <LoadingView /> : <NoResultsWithTerm term={term} />}
      testID={`${testID}.flat_list`}
    />
  ) : (
    <SectionList
      {...list}
      sections={sections}
      renderItem={({item, index, section}) => renderRow(item, section.first && index === 0)}
      renderSectionHeader={({section}) => (
        <Text role='heading' aria-level={2} style={styles.section}>
          {section.id}
        </Text>
      )}
      stickySectionHeadersEnabled={false}
      onEndReached={() => props.fetchMore?.()}
      testID={`${testID}.section_list`}
    />
  );
}

/** Stores the user first, because the profile reads them from the database. */
function useOpenProfile(location: ScreenName) {
  const serverUrl = useServerUrl();
  return useLatestCallback(async (user: RawUser) => {
    const stored = await storeProfile(serverUrl, user);
    if (!('error' in stored) && stored.user) {
      openUserProfile({userId: user.id, location});
    }
  });
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  content: {flexGrow: 1},
  loading: {padding: 24},
  section: {
    ...typography('Body', 75, 'SemiBold'),
    ...textSize(12, 24),
    paddingLeft: 16,
    color: theme.centerChannelColor,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
}));
