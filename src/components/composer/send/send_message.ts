import type {IntlShape} from 'react-intl';

import type {DraftPlace} from '@/actions/local/draft_change';
import {getDraftText, handOnText, restoreDraft, type UnsentMessage} from '@/actions/local/draft_text';
import {fetchChannelStats} from '@/actions/remote/channel';
import {executeCommand, runNoted} from '@/actions/remote/command';
import {type NewPost, nextPendingId, sendUnsentPost, storeUnsentPost} from '@/actions/remote/post_create';
import {handleReactionToLatestPost} from '@/actions/remote/reaction';
import {scheduleDraft} from '@/actions/remote/scheduled_post_create';
import {claimScheduledPost, forgetClaim} from '@/actions/remote/scheduled_post_removal';
import {setStatus} from '@/actions/remote/status';
import {SECOND} from '@/constants/durations';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import type {ScheduledPostModel} from '@/database/models/scheduled_post';
import {noteStay} from '@/managers/choice';
import {handleGotoLocation} from '@/managers/navigation/goto_location';
import {confirmOutOfOfficeDisabled} from '@/managers/out_of_office';
import {showScheduledPostCreationErrorSnackbar, tellingFailure} from '@/managers/snack_bar';
import {events} from '@/platform/events';
import {executeAppCommand} from '@/plugins/apps/commands';
import {handleCallsSlashCommand} from '@/plugins/calls/commands';
import type {FileInfo} from '@/types/file';
import type {RawPost} from '@/types/post';
import {startDetached} from '@/utils/detached';
import {getErrorMessage} from '@/utils/errors';
import {getMentionPicks, withMentionPicks} from '@/utils/marked_text';
import {withTimeLimit} from '@/utils/promises';
import {hasSpecialMentions, scheduledPostFromPost} from '@/utils/raw_posts';

import {alertAttachmentFail, alertChannelWideMention, alertSlashCommandFailed} from './alerts';
import {persistentNotificationsConfirmation} from './persistent_notifications';
import {getStatusFromSlashCommand, isUploaded, persistentNotificationsOf, planSend, postFieldsOf} from './plan';
import type {SendSettings} from './settings';

/** Without a network, the count of a channel's members holds up a message for so long. */
const COUNTING_MS = 3 * SECOND;

export type SchedulingInfo = {scheduled_at: number};

/** A thread that begins with the first message of its composer. */
export type NewThread = {
  /** Gives the thread's id, '' if the next message begins the thread, or `undefined` if that message must wait. */
  findId: () => Promise<string | undefined>;
  /** Called with the id of the first message: first that of the local copy, then that of the server's post. */
  onBegin: (postId: string) => void;
};

/** A composer, or a row in the list of drafts. */
export type Sender = {
  place: DraftPlace;
  /** The message as the user sees it. */
  draft: UnsentMessage;
  settings: SendSettings;
  /** Given if a scheduled post is sent early. It must be claimed first, or the server would send it, too. */
  scheduledPost?: ScheduledPostModel;
  newThread?: NewThread;
};

type Send = Sender & {
  intl: IntlShape;
  /** The thread into which the message goes. */
  rootId: string;
  text: string;
  timezoneCount: number;
  schedulingInfo?: SchedulingInfo;
};

/** The draft goes only once the message is handed on. It stays if the user declines or something fails. */
export async function sendMessage(send: Send): Promise<void> {
  const {place, draft, settings, intl, rootId, text} = send;
  // A scheduled post that is sent early goes out as the server would post it: never as a command or reaction.
  const isScheduled = Boolean(send.schedulingInfo ?? send.scheduledPost);
  const isCountDue = settings.membersCount === 0 && hasSpecialMentions(text);
  const membersCount = isCountDue ? await countMembers(place) : settings.membersCount;
  const plan = planSend({...settings, membersCount, text, files: draft.files, isScheduled});
  if (plan.kind === 'reaction') {
    handOnCommand(send, async () => {
      const {serverUrl, channelId} = place;
      const reacting = handleReactionToLatestPost(serverUrl, plan.emoji, plan.add, {channelId, rootId});
      return !('error' in (await tellingFailure(reacting)));
    });
    return;
  }
  if (plan.kind === 'command') {
    await runCommand(send);
    return;
  }
  if (plan.asksAboutFiles && !(await alertAttachmentFail(intl))) {
    return;
  }
  const {isEnabled, mentionedNames} = persistentNotificationsOf(text, settings.channel?.type, draft.metadata?.priority);
  if (
    isEnabled &&
    !(await persistentNotificationsConfirmation(intl, place.serverUrl, text, mentionedNames, settings))
  ) {
    return;
  }
  const reach = plan.asksAboutChannel;
  if (!reach || (await alertChannelWideMention(intl, membersCount, send.timezoneCount, reach))) {
    await submit(send);
  }
}

/**
 * Asks how many members the channel has: they have not been counted yet if it has just been opened for the first time.
 */
async function countMembers({serverUrl, channelId}: DraftPlace): Promise<number> {
  const answer = await withTimeLimit(fetchChannelStats(serverUrl, channelId), COUNTING_MS).catch(() => undefined);
  return !answer || 'error' in answer ? 0 : answer.stats.member_count;
}

/**
 * Runs a command while the user goes on writing. The next message gets the draft's files and choices, and the text of a
 * command that has failed comes back.
 */
function handOnCommand({place, draft}: Send, run: () => Promise<boolean>) {
  const typed = {...draft, files: [], metadata: withMentionPicks(null, getMentionPicks(draft.metadata))};
  const handingOn = handOnText(place, draft.message, () => runNoted(place, typed, run));
  startDetached(handingOn, 'Handing on a command');
}

async function runCommand(send: Send) {
  const {settings, intl, text, place} = send;
  const status = getStatusFromSlashCommand(text);
  if (status && settings.userIsOutOfOffice) {
    if (await confirmOutOfOfficeDisabled(intl, status)) {
      const chosen = {user_id: settings.currentUserId, status, manual: true, last_activity_at: Date.now()};
      startDetached(tellingFailure(setStatus(place.serverUrl, chosen)), 'Setting the status');
    }
    return;
  }
  handOnCommand(send, async () => {
    const error = await executeAnyCommand(send);
    if (error) {
      alertSlashCommandFailed(intl, error);
    }
    return !error;
  });
}

/** Resolves to the reason if the command has failed. */
async function executeAnyCommand({intl, rootId, text, ...send}: Send): Promise<string | undefined> {
  const place = {...send.place, rootId};
  const {serverUrl, channelId} = place;
  const isStillHere = noteStay();
  if (text.startsWith('/call')) {
    const {handled, error} = await handleCallsSlashCommand(text.trim(), place, intl);
    if (handled || error) {
      return error;
    }
  }
  const appCommand = await executeAppCommand(place, text, intl);
  if (appCommand) {
    return appCommand.error;
  }
  const result = await executeCommand(serverUrl, text, channelId, rootId);
  if ('error' in result) {
    return getErrorMessage(result.error, intl);
  }
  // After "/leave", an event of the server moves the user on to another channel.
  const location = text.startsWith('/leave') ? undefined : result.data.goto_location;
  // Somebody who has begun the next message stays where they are.
  if (location && isStillHere() && !(await getDraftText(place)).text) {
    await handleGotoLocation(serverUrl, intl, location);
  }
  return undefined;
}

async function submit(send: Send) {
  const {rootId, scheduledPost} = send;
  const {serverUrl, channelId} = send.place;
  const files = send.draft.files.filter(isUploaded);
  const post: NewPost = {
    user_id: send.settings.currentUserId,
    channel_id: channelId,
    root_id: rootId,
    message: send.text,
    ...postFieldsOf(send.draft.metadata, rootId),
  };

  // Offline this fails, and the post stays scheduled.
  if (scheduledPost && 'error' in (await tellingFailure(claimScheduledPost(serverUrl, scheduledPost, send.draft)))) {
    return;
  }
  if (send.schedulingInfo) {
    await schedule(send, post, files, send.schedulingInfo);
  } else {
    const store = () => storeMessage(send, post, files);
    const storing = scheduledPost ? store() : handOnText(send.place, send.draft.message, store);
    startDetached(
      storing.then((copy) => copy && sendStored(send, copy)),
      'Sending a message',
    );
    // Files and choices count until the draft has been removed. Without the wait, the next message could get them, too.
    const {files: attached, metadata} = send.draft;
    if (attached.length > 0 || metadata?.priority || metadata?.borConfig?.enabled) {
      await storing;
    }
  }
  events.emit(Events.POST_LIST_SCROLL_TO_BOTTOM, rootId ? Screens.THREAD : Screens.CHANNEL);
}

async function schedule({place, draft, intl}: Send, post: NewPost, files: FileInfo[], when: SchedulingInfo) {
  const scheduled = scheduledPostFromPost(post, when, post.metadata?.priority, files);
  const result = await scheduleDraft(place, scheduled, draft);
  if ('error' in result) {
    showScheduledPostCreationErrorSnackbar(getErrorMessage(result.error, intl));
  }
}

/** What cannot be stored goes back into the draft. */
async function storeMessage(send: Send, post: NewPost, files: FileInfo[]): Promise<RawPost | undefined> {
  const {place, draft, settings, rootId, newThread, scheduledPost} = send;
  const copyId = nextPendingId(settings.currentUserId);
  const sentDraft = scheduledPost ? undefined : {place, files: draft.files};
  const storing = storeUnsentPost(place.serverUrl, {...post, pending_post_id: copyId}, files, sentDraft);
  if (!rootId) {
    newThread?.onBegin(copyId);
  }
  const stored = await tellingFailure(storing);
  const isKept = !('error' in stored) || (await restoreDraft(place, draft));
  if (isKept && scheduledPost) {
    await forgetClaim(place.serverUrl, scheduledPost.id);
  }
  return 'copy' in stored ? stored.copy : undefined;
}

async function sendStored({place, rootId, newThread}: Send, copy: RawPost) {
  const sent = await sendUnsentPost(place.serverUrl, copy);
  if (!('error' in sent) && !rootId) {
    newThread?.onBegin(sent.post.id);
  }
}
