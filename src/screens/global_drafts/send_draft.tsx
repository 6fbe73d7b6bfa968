import {defineMessages, useIntl} from 'react-intl';

import {sendMessageWithAlert} from '@/components/composer/send/alerts';
import {persistentNotificationsOf} from '@/components/composer/send/plan';
import {observeSendSettings, type SendSettings} from '@/components/composer/send/settings';
import {useHandleSendMessage} from '@/components/composer/send/use_handle_send_message';
import {BaseOption} from '@/components/menu/base_option';
import {PostTypes} from '@/constants/post';
import {useObservedAll} from '@/database/hooks';
import {observeBoRConfig} from '@/database/queries/post_settings';
import {useServer} from '@/database/server_context';
import type {BurnOnReadConfig} from '@/types/draft';
import {markedTextOf, withMentionPicks} from '@/utils/marked_text';
import {EMPTY_MENTION_NAME_INDEX, toDisplayMentions} from '@/utils/mention_names';

import {canPostDraftInChannelOrThread} from './can_post';
import {isScheduledPostModel, type Unsent} from './unsent';

const messages = defineMessages({
  sendDraft: {id: 'draft.options.send.title', defaultMessage: 'Send draft'},
  sendScheduled: {id: 'scheduled_post.options.send.title', defaultMessage: 'Send'},
  question: {id: 'send_message.confirm.title', defaultMessage: 'Send message now'},
});

/** The option that sends a draft or a scheduled post now, as the composer would. */
export function SendDraft({post}: {post: Unsent}) {
  const {database} = useServer();
  const observed = useObservedAll(
    () => ({
      settings: observeSendSettings(database, post.channelId),
      borConfig: observeBoRConfig(database),
    }),
    [database, post.channelId],
  );
  return observed && <SendOption post={post} {...observed} />;
}

type Props = {post: Unsent; settings: SendSettings; borConfig: BurnOnReadConfig};

function SendOption({post, settings, borConfig}: Props) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const {channelId, rootId, message, files} = post;
  const place = {serverUrl, channelId, rootId};
  // A scheduled post holds usernames. If it comes back as a draft, they must not be taken for the names of others.
  const {picks} = isScheduledPostModel(post)
    ? toDisplayMentions(message, EMPTY_MENTION_NAME_INDEX)
    : markedTextOf(post);
  // Only the type of a scheduled post tells that it burns on reading.
  const burning = {...borConfig, enabled: post.type === PostTypes.BURN_ON_READ};
  const metadata = {...withMentionPicks(post.metadata, picks), borConfig: burning};
  const draft = {message, files, metadata};

  const {handleSendMessage, canSend} = useHandleSendMessage({
    place,
    draft,
    settings,
    scheduledPost: isScheduledPostModel(post) ? post : undefined,
  });

  async function draftSendHandler() {
    const {type, displayName = ''} = settings.channel ?? {};
    const hasOwnQuestion = persistentNotificationsOf(message, type, metadata.priority).isEnabled;
    const isWanted =
      hasOwnQuestion || (await sendMessageWithAlert(intl, intl.formatMessage(messages.question), displayName));
    if (isWanted && (await canPostDraftInChannelOrThread(intl, database, place))) {
      await handleSendMessage();
    }
  }

  return (
    <BaseOption
      message={isScheduledPostModel(post) ? messages.sendScheduled : messages.sendDraft}
      iconName='send'
      disabled={!canSend}
      onPress={draftSendHandler}
      testID='send_draft_button'
    />
  );
}
