import {useIntl} from 'react-intl';
import {Text, type StyleProp, type TextStyle} from 'react-native';

import {joinChannel, enterChannel} from '@/actions/remote/channel_join';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {PressableText} from '@/components/press/pressable_text';
import {MAX_CHANNEL_NAME_LENGTH} from '@/constants/channel';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {getTeamIdOfChannel} from '@/database/queries/channel';
import {namesOfChannelLink, observeLinkedChannel} from '@/database/queries/mention';
import {useServer} from '@/database/server_context';
import {alertErrorWithFallback, JOIN_FAILED} from '@/managers/alerts';
import {openAnswer} from '@/managers/choice';
import {useTheme} from '@/theme/provider';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {isRecord, isRecordOf} from '@/utils/type_tests';

import {inOwnDirection} from './own_direction';

/** The channels that a post links to, by name, as the server sends them with the post. */
export type ChannelMentions = Record<string, ChannelEntry>;
type ChannelEntry = {display_name: string; team_name?: string; id?: string; name?: string};
type LinkedChannel = {name: string; displayName: string; id?: string};

type Props = {
  channelName: string;
  /** The channel in which the link stands. */
  channelId?: string;
  channelMentions?: ChannelMentions;
  textStyle?: StyleProp<TextStyle>;
};

export function ChannelMention({channelName, channelId = '', channelMentions = {}, textStyle}: Props) {
  const {database} = useServer();
  const stored = useObserved(
    () => observeLinkedChannel(database, channelName, channelId),
    [database, channelName, channelId],
  );
  const channel = getChannelFromChannelName(channelName, stored, channelMentions);
  if (!channel) {
    return <Text style={textStyle}>{`~${channelName}`}</Text>;
  }
  return (
    <Text style={textStyle}>
      <ChannelLink channel={channel} channelId={channelId} />
      {channelName.slice(channel.name.length)}
    </Text>
  );
}

export function isChannelMentions(value: unknown): value is ChannelMentions {
  return isRecordOf(value, isChannelEntry);
}

function ChannelLink({channel: {id, name, displayName}, channelId}: {channel: LinkedChannel; channelId: string}) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();

  const open = usePreventDoubleTap(async () => {
    const result = await (id
      ? enterChannel(serverUrl, id)
      : openAnswer(
          async () => joinChannel(serverUrl, await getTeamIdOfChannel(database, channelId), undefined, name),
          ({channel}) => switchToChannelById(serverUrl, channel.id),
        ));
    if ('error' in result) {
      alertErrorWithFallback(intl, result.error, JOIN_FAILED, {displayName});
    }
  });

  return <PressableText {...inOwnDirection(`~${displayName}`)} style={{color: useTheme().linkColor}} onPress={open} />;
}

function getChannelFromChannelName(
  text: string,
  stored: ChannelModel | undefined,
  mentions: ChannelMentions,
): LinkedChannel | undefined {
  for (const name of namesOfChannelLink(text)) {
    if (stored?.name === name) {
      return {name, id: stored.id, displayName: stored.displayName};
    }
    if (Object.hasOwn(mentions, name)) {
      return {name, id: mentions[name].id, displayName: mentions[name].display_name};
    }
  }
  return undefined;
}

/**
 * Whether the entry names a channel that can exist. Names longer than any channel's were made up by the post's author.
 * Drawn at each link, they could freeze the app. The limit is doubled, since an emoji counts as one character for the
 * server, but has a `length` of two.
 */
function isChannelEntry(entry: unknown): entry is ChannelEntry {
  return (
    isRecord(entry) &&
    typeof entry.display_name === 'string' &&
    entry.display_name.length <= 2 * MAX_CHANNEL_NAME_LENGTH &&
    [entry.team_name, entry.id, entry.name].every((field) => field === undefined || typeof field === 'string')
  );
}
