import {FlatList, Text, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {MenuDivider} from '@/components/menu/menu_divider';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {LoadFailed} from '@/components/states/load_failed';
import {Loading, LoadingView} from '@/components/states/loading';
import {NoResultsWithTerm} from '@/components/states/no_results_with_term';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {useKeyboardHeight} from '@/platform/keyboard';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {RawChannel} from '@/types/channel';

import {type BrowseType, typeOf} from './use_channels';

const ICONS: Record<BrowseType, IconName> = {
  archived: 'archive-outline',
  public: 'globe',
  shared: 'circle-multiple-outline',
};

type Props = {
  channels: RawChannel[];
  isLoading: boolean;
  term: string;
  hasFailed?: boolean;
  fetchMore?: () => void;
  retry: () => void;
  onSelect: (channel: RawChannel) => void;
};

export function ChannelList({channels, isLoading, term, hasFailed, fetchMore, retry, onSelect}: Props) {
  const styles = getStyles(useTheme());
  const empty = hasFailed ? <LoadFailed onRetry={retry} /> : <NoChannels term={term} />;
  return (
    <FlatList
      data={channels}
      renderItem={({item}) => <ChannelListRow channel={item} onSelect={onSelect} />}
      onEndReached={fetchMore}
      ItemSeparatorComponent={Separator}
      ListEmptyComponent={isLoading ? <LoadingView /> : empty}
      ListFooterComponent={
        isLoading && channels.length > 0 ? <Loading size='large' containerStyle={styles.loading} /> : null
      }
      keyboardShouldPersistTaps='handled'
      contentContainerStyle={styles.content}
      testID='browse_channels.channel_list.flat_list'
    />
  );
}

function ChannelListRow({channel, onSelect}: Pick<Props, 'onSelect'> & {channel: RawChannel}) {
  const styles = getStyles(useTheme());
  const testID = `browse_channels.custom_list.channel_item.${channel.name}`;
  return (
    <TouchFeedback litOnHover onPress={() => onSelect(channel)} style={styles.row} testID={testID}>
      <VimbraIcon name={ICONS[typeOf(channel)]} size={20} style={styles.icon} />
      <View style={styles.texts}>
        <Text numberOfLines={2} style={styles.name} testID={`${testID}.display_name`}>
          {channel.display_name}
        </Text>
        {Boolean(channel.purpose) && (
          <Text numberOfLines={1} style={styles.purpose}>
            {channel.purpose}
          </Text>
        )}
      </View>
    </TouchFeedback>
  );
}

function Separator() {
  return <MenuDivider marginTop={0} marginBottom={0} marginLeft={20} marginRight={20} />;
}

function NoChannels({term}: {term: string}) {
  const styles = getStyles(useTheme());
  return (
    <View style={[styles.empty, {paddingBottom: useKeyboardHeight()}]}>
      {term ? (
        <NoResultsWithTerm term={term} />
      ) : (
        <FormattedText id='browse_channels.noMore' defaultMessage='No more channels to join' style={styles.noMore} />
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  content: {flexGrow: 1},
  loading: {padding: 24},
  row: {flexDirection: 'row', gap: 12, paddingHorizontal: 20, paddingVertical: 9},
  icon: {marginTop: 2, color: dimmedColor(theme)},
  texts: {flex: 1},
  name: {...typography('Body', 200), color: theme.centerChannelColor},
  purpose: {...typography('Body', 75), color: dimmedColor(theme)},
  empty: {flex: 1, justifyContent: 'center'},
  noMore: {...typography('Body', 200), textAlign: 'center', color: dimmedColor(theme)},
}));
