import {useEffect, useState} from 'react';
import {useIntl} from 'react-intl';

import {buildDraftKey} from '@/actions/local/draft_change';
import {getChannelTimezones} from '@/actions/remote/channel_member';
import {DraftEditPostUploadManager} from '@/managers/draft_uploads';
import {useRewriting} from '@/plugins/agents/rewriting';
import {startDetached} from '@/utils/detached';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {createServerStore} from '@/utils/store';
import {countTimezones} from '@/utils/timezone';

import {useTextToSend} from '../mentions/use_text_to_send';
import {alertMessageTooLong} from './alerts';
import {isUploaded, persistentNotificationsOf} from './plan';
import {type SchedulingInfo, type Sender, sendMessage} from './send_message';

type Sending = {
  /** Settles when the message is handed on or the user has declined; it never waits for the answer to a post. */
  handleSendMessage: (schedulingInfo?: SchedulingInfo) => Promise<void>;
  canSend: boolean;
  /** Persistent notifications were asked for, and nobody is mentioned. */
  noMentionsError: boolean;
};

/**
 * Marks what is being sent or scheduled. Scheduling can outlast its composer, and the next one must not send the text.
 */
const sendings = createServerStore(false);

export function useHandleSendMessage(sender: Sender): Sending {
  const {place, draft, settings, scheduledPost, newThread} = sender;
  const {message, files, metadata} = draft;
  const intl = useIntl();
  const named = useTextToSend(message, metadata);
  // A scheduled post mentions people by their usernames already, and these could be the names of others.
  const {text, readText} = scheduledPost ? {text: message, readText: () => message} : named;
  const timezoneCount = useTimezoneCount(place.serverUrl, place.channelId, {isNeeded: message.includes('@')});
  const sending = sendings.of(place.serverUrl, scheduledPost?.id ?? buildDraftKey(place));
  const isSending = sending.useValue();

  const {length} = text.trim();
  const isTooLong = length > settings.maxMessageLength;
  const isUploading = files.some(({id, clientId}) => !id && DraftEditPostUploadManager.isUploading(clientId));
  // What happens to the draft of the place does not concern a scheduled post.
  const isRewriting = useRewriting(place).isRunning && !scheduledPost;
  const isAttaching = () => !scheduledPost && DraftEditPostUploadManager.isAttaching(place, files);
  const isComplete = !isRewriting && !isTooLong && !isUploading && (length > 0 || files.some(isUploaded));

  // While a message waits for its thread to begin, the draft can move into that thread.
  const findPlace = useLatestCallback(() => place);
  const handleSendMessage = useLatestCallback(async (schedulingInfo?: SchedulingInfo) => {
    if (isTooLong) {
      alertMessageTooLong(intl, length, settings.maxMessageLength);
    }
    if (!isComplete || sending.get() || isAttaching()) {
      return;
    }
    sending.set(true);
    try {
      const rootId = newThread ? await newThread.findId() : place.rootId;
      if (rootId !== undefined) {
        const send = {...sender, text: await readText(), rootId, intl, timezoneCount, schedulingInfo};
        await sendMessage({...send, place: findPlace()});
      }
    } finally {
      sending.set(false);
    }
  });

  const {noMentionsError} = persistentNotificationsOf(text, settings.channel?.type, metadata?.priority);
  return {handleSendMessage, canSend: isComplete && !isSending, noMentionsError};
}

/** In how many time zones the channel's members live; 0 while that is not known. */
function useTimezoneCount(serverUrl: string, channelId: string, {isNeeded}: {isNeeded: boolean}): number {
  const [count, setCount] = useState(0);
  useEffect(() => {
    if (!isNeeded) {
      return;
    }
    const asking = getChannelTimezones(serverUrl, channelId).then((answer) =>
      setCount('error' in answer ? 0 : countTimezones(answer.channelTimezones)),
    );
    startDetached(asking, 'Counting time zones');
  }, [serverUrl, channelId, isNeeded]);
  return count;
}
