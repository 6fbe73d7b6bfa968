import {Fragment} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {Text} from 'react-native';

import {sendAddToChannelEphemeralPost} from '@/actions/local/ephemeral_post';
import {removePost} from '@/actions/local/post';
import {addMembersToChannel} from '@/actions/remote/channel_member';
import {AtMention} from '@/components/markdown/inline/at_mention';
import {getMarkdownTextStyles} from '@/components/markdown/styles/styles';
import {PressableText} from '@/components/press/pressable_text';
import {General} from '@/constants/general';
import type {ScreenName} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {useTheme} from '@/theme/provider';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {propsOf} from '@/utils/post';
import {isRecord, isStringArray} from '@/utils/type_tests';

import {usePostConfig} from '../post_config';
import {getSystemTextStyle} from '../system_text';

type Props = {post: PostModel; location: ScreenName};

const messages = defineMessages({
  and: {id: 'post_body.check_for_out_of_channel_mentions.link.and', defaultMessage: ' and '},
  history: {
    id: 'post_body.check_for_out_of_channel_mentions.message_last',
    defaultMessage: '? They will have access to all message history.',
  },
  many: {
    id: 'post_body.check_for_out_of_channel_mentions.message.multiple',
    defaultMessage: 'were mentioned but they are not in the channel. Would you like to',
  },
  one: {
    id: 'post_body.check_for_out_of_channel_mentions.message.one',
    defaultMessage: 'was mentioned but is not in the channel. Would you like to',
  },
  outsideGroups: {
    id: 'post_body.check_for_out_of_channel_groups_mentions.message',
    defaultMessage:
      'did not get notified by this mention because they are not in the channel. They are also not a member of the groups linked to this channel.',
  },
  privateLink: {
    id: 'post_body.check_for_out_of_channel_mentions.link.private',
    defaultMessage: 'add them to this private channel',
  },
  publicLink: {
    id: 'post_body.check_for_out_of_channel_mentions.link.public',
    defaultMessage: 'add them to the channel',
  },
});

/** Tells an author whom they mentioned outside the channel, and offers to add those people. */
export function AddMembers({post, location}: Props) {
  const {formatMessage} = useIntl();
  const theme = useTheme();
  const {serverUrl, database} = useServer();
  const {viewer} = usePostConfig();
  const channel = useObserved(() => observeChannel(database, post.channelId), [database, post.channelId]);
  const {userIds, usernames, outsideGroups} = readOutsiders(propsOf(post).add_channel_member);

  const [add] = useOneAtATime(async () => {
    const {channelId, rootId} = post;
    if ('error' in (await tellingFailure(addMembersToChannel(serverUrl, channelId, userIds, rootId)))) {
      return;
    }
    // The server announces the addition only in the channel, where somebody who reads a thread does not see it.
    if (rootId && userIds.length > 0) {
      const {username} = viewer;
      const notes = usernames.map((addedUsername) =>
        formatMessage(
          {id: 'api.channel.add_member.added', defaultMessage: '{addedUsername} added to the channel by {username}.'},
          {addedUsername, username},
        ),
      );
      await sendAddToChannelEphemeralPost(serverUrl, viewer, usernames, notes, channelId, rootId);
    }
    await removePost(serverUrl, post);
  });

  if (!channel) {
    return null;
  }
  const style = getSystemTextStyle(theme);
  return (
    <>
      {usernames.length > 0 && (
        <Text style={style}>
          <Mentions names={usernames} post={post} location={location} />
          {` ${formatMessage(usernames.length === 1 ? messages.one : messages.many)} `}
          <PressableText onPress={add} style={getMarkdownTextStyles(theme).link} testID='add_channel_member_link'>
            {formatMessage(channel.type === General.PRIVATE_CHANNEL ? messages.privateLink : messages.publicLink)}
          </PressableText>
          {formatMessage(messages.history)}
        </Text>
      )}
      {outsideGroups.length > 0 && (
        <Text style={style}>
          <Mentions names={outsideGroups} post={post} location={location} />
          {` ${formatMessage(messages.outsideGroups)}`}
        </Text>
      )}
    </>
  );
}

function Mentions({names, post, location}: Props & {names: string[]}) {
  const and = useIntl().formatMessage(messages.and);
  return names.map((name, index) => (
    <Fragment key={name}>
      {index > 0 && (index === names.length - 1 ? and : ', ')}
      <AtMention mentionName={name} channelId={post.channelId} location={location} />
    </Fragment>
  ));
}

/** Older servers send the lists under shorter names. */
function readOutsiders(value: unknown) {
  const lists = isRecord(value) && typeof value.post_id === 'string' && value.post_id !== '' ? value : {};
  const texts = (list: unknown) => (isStringArray(list) ? list : []);
  return {
    userIds: texts(lists.not_in_channel_user_ids ?? lists.user_ids),
    usernames: texts(lists.not_in_channel_usernames ?? lists.usernames),
    outsideGroups: texts(lists.not_in_groups_usernames),
  };
}
