import type {IntlShape} from 'react-intl';

import {requestAction} from '@/actions/frame';
import {General} from '@/constants/general';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getChannelById} from '@/database/queries/channel';
import {getCurrentUser} from '@/database/queries/user';
import {askUser, askYesOrNo} from '@/managers/alerts';
import {type AlertButton, showAlert} from '@/platform/alerts';
import {startDetached} from '@/utils/detached';
import {isSystemAdmin} from '@/utils/user';

import {errorAlert} from './alerts';
import {leaveCall} from './in_call';
import {type Call, type CallPlace, getCallsState, getCurrentCall} from './state';

type Choice = {text: string; style: AlertButton['style']; act?: () => void};

/**
 * Asks whether to leave the current call, or to end it for everyone if the user may. Resolves to whether the user did
 * one of these, so that the caller can close its sheet.
 */
export async function leaveCallConfirmation(intl: IntlShape): Promise<boolean> {
  const call = getCurrentCall();
  if (!call) {
    return false;
  }
  const mayEnd = Object.keys(call.sessions).length > 1 && (await canEndCall(call.serverUrl, call));
  const cancel: Choice = {
    text: intl.formatMessage({id: 'mobile.calls_cancel', defaultMessage: 'Cancel'}),
    style: 'cancel',
  };
  const leave: Choice = {
    text: intl.formatMessage({id: 'mobile.calls_host_leave_confirm', defaultMessage: 'Leave call'}),
    style: mayEnd ? 'default' : 'destructive',
    act: leaveCall,
  };
  const end: Choice = {
    text: intl.formatMessage({id: 'mobile.calls_host_end_confirm', defaultMessage: 'End call for everyone'}),
    style: 'destructive',
    act: () => startDetached(endCall(call, intl), 'Ending a call'),
  };
  const question = intl.formatMessage({
    id: 'mobile.calls_host_leave_title',
    defaultMessage: 'Are you sure you want to leave this call?',
  });
  const chosen = await askUser('', question, [cancel, leave, ...(mayEnd ? [end] : [])]);
  chosen.act?.();
  return chosen.act !== undefined;
}

/** Ends the channel's call for everyone, if the user may and says yes. The user need not be in it. */
export async function handleEndCall({serverUrl, channelId}: CallPlace, intl: IntlShape): Promise<void> {
  const call = getCallsState(serverUrl).calls[channelId];
  if (!call || !(await canEndCall(serverUrl, call))) {
    showAlert(
      intl.formatMessage({id: 'mobile.calls_end_permission_title', defaultMessage: 'Error'}),
      intl.formatMessage({
        id: 'mobile.calls_end_permission_msg',
        defaultMessage: "You don't have permission to end the call. Please ask the call host to end the call.",
      }),
    );
    return;
  }
  const title = {id: 'mobile.calls_end_call_title', defaultMessage: 'End call'};
  const isSure = await askYesOrNo(intl, {
    title,
    question: await getEndCallMessage(serverUrl, call, intl),
    yes: title,
  });
  if (isSure) {
    await endCall({serverUrl, channelId}, intl);
  }
}

async function endCall({serverUrl, channelId}: CallPlace, intl: IntlShape) {
  const result = await requestAction('endCall', serverUrl, (client) => client.endCall(channelId));
  if ('error' in result) {
    errorAlert(result.error, intl);
  }
}

async function canEndCall(serverUrl: string, {hostId}: Call): Promise<boolean> {
  const database = findServerDatabase(serverUrl);
  const user = database && (await getCurrentUser(database));
  return user !== undefined && (isSystemAdmin(user.roles) || user.id === hostId);
}

async function getEndCallMessage(serverUrl: string, {channelId, sessions}: Call, intl: IntlShape): Promise<string> {
  const database = findServerDatabase(serverUrl);
  const channel = database && (await getChannelById(database, channelId));
  if (!channel) {
    return intl.formatMessage({
      id: 'mobile.calls_end_msg_channel_default',
      defaultMessage: 'Are you sure you want to end the call?',
    });
  }
  const {displayName} = channel;
  return channel.type === General.DM_CHANNEL
    ? intl.formatMessage(
        {
          id: 'mobile.calls_end_msg_dm',
          defaultMessage: 'Are you sure you want to end the call with {displayName}?',
        },
        {displayName},
      )
    : intl.formatMessage(
        {
          id: 'mobile.calls_end_msg_channel',
          defaultMessage: 'Are you sure you want to end a call with {numParticipants} participants in {displayName}?',
        },
        {displayName, numParticipants: Object.keys(sessions).length},
      );
}
