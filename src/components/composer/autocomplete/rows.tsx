import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {EmojiWrapper} from '@/components/emoji';
import {Tag} from '@/components/labels/tag';
import {inOwnDirection} from '@/components/markdown/inline/own_direction';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useRecord} from '@/database/hooks';
import type {GroupModel} from '@/database/models/group';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

const MAX_SHOWN_COUNT = 99;

const specialMentions = defineMessages({
  all: {id: 'suggestion.mention.all', defaultMessage: 'Notifies everyone in this channel'},
  channel: {id: 'suggestion.mention.channel', defaultMessage: 'Notifies everyone in this channel'},
  here: {id: 'suggestion.mention.here', defaultMessage: 'Notifies everyone online in this channel'},
});

export function AutocompleteSectionHeader({title, isLoading}: {title: MessageDescriptor; isLoading?: boolean}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <View style={styles.row}>
      <Text style={styles.title}>{useIntl().formatMessage(title)}</Text>
      {isLoading && <Loading size='small' color={changeOpacity(theme.centerChannelColor, 0.8)} />}
    </View>
  );
}

export function GroupMentionItem({group}: {group: GroupModel}) {
  const styles = getStyles(useTheme());
  const {name, displayName, memberCount} = useRecord(group);
  return (
    <View style={styles.row} testID={`autocomplete.group_mention_item.${name}`}>
      <VimbraIcon name='account-multiple-outline' style={styles.icon} />
      <Text numberOfLines={1} style={styles.name}>
        {`${displayName} `}
        <Text {...inOwnDirection(`@${name}`)} style={styles.aside} />
      </Text>
      <Tag message={memberCount > MAX_SHOWN_COUNT ? `${MAX_SHOWN_COUNT}+` : String(memberCount)} />
    </View>
  );
}

export function SpecialMentionItem({handle}: {handle: keyof typeof specialMentions}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.row} testID={`autocomplete.special_mention_item.${handle}`}>
      <VimbraIcon name='account-multiple-outline' style={styles.icon} />
      <Text numberOfLines={1} style={styles.name}>
        {`@${handle} - `}
        <Text style={styles.aside}>{useIntl().formatMessage(specialMentions[handle])}</Text>
      </Text>
    </View>
  );
}

export function EmojiItem({name}: {name: string}) {
  const styles = getStyles(useTheme());
  const testID = `autocomplete.emoji_suggestion_item.${name}`;
  return (
    <View style={styles.row}>
      <EmojiWrapper emojiName={name} size={24} textStyle={styles.emoji} testID={testID} />
      <Text numberOfLines={1} style={styles.name} testID={`${testID}.name`}>{`:${name}:`}</Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row', alignItems: 'center', gap: 12},
  title: {
    ...typography('Body', 75, 'SemiBold'),
    flex: 1,
    textTransform: 'uppercase',
    color: changeOpacity(theme.centerChannelColor, 0.8),
  },
  icon: {fontSize: 24, color: changeOpacity(theme.centerChannelColor, 0.8)},
  emoji: {color: theme.centerChannelColor},
  name: {...typography('Body', 200), flex: 1, color: theme.centerChannelColor},
  aside: {...typography('Body', 100), color: changeOpacity(theme.centerChannelColor, 0.8)},
}));
