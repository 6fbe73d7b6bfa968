import {defineMessages, type IntlShape} from 'react-intl';

import type {ActionResult} from '@/actions/frame';
import {shareChannelWithRemote, unshareChannelFromRemote} from '@/actions/remote/shared_channel';
import {askYesOrNo} from '@/managers/alerts';

import {without, withStatus, type Workspace, workspaceName} from './workspaces';

const messages = defineMessages({
  cancel: {id: 'channel_share.cancel', defaultMessage: 'Cancel'},
  save: {id: 'channel_share.save', defaultMessage: 'Save'},
});

export async function confirmRemovals(intl: IntlShape, channelName: string, workspaces: Workspace[]): Promise<boolean> {
  const {formatMessage, formatList} = intl;
  const names = workspaces.filter(({status}) => status === 'removed').map(workspaceName);
  const count = names.length;
  if (count === 0) {
    return true;
  }
  return askYesOrNo(intl, {
    title: formatMessage(
      {id: 'channel_share.unshare_confirm_title', defaultMessage: 'Remove sharing from {connectionPhrase}?'},
      {
        connectionPhrase: formatMessage(
          {
            id: 'channel_share.unshare_confirm_connection_phrase',
            defaultMessage: '{count, plural, one {this connection} other {these connections}}',
          },
          {count},
        ),
      },
    ),
    question: formatMessage(
      {
        id: 'channel_share.unshare_confirm_message',
        defaultMessage:
          'This will unshare the channel {channelName} with the {workspaceList} connected {count, plural, one {workspace} other {workspaces}}. Are you sure you want to unshare?',
      },
      {channelName, workspaceList: formatList(names), count},
    ),
    no: messages.cancel,
    yes: messages.save,
  });
}

/** Sends the additions, then the removals, one by one, and stops at the first failure. */
export async function saveWorkspaces(
  serverUrl: string,
  channelId: string,
  workspaces: Workspace[],
  onProgress: (workspaces: Workspace[]) => void,
): Promise<ActionResult> {
  let current = workspaces;
  for (const workspace of workspaces.filter(({status}) => status === 'pending')) {
    onProgress(withStatus(current, workspace, 'saving'));
    const result = await shareChannelWithRemote(serverUrl, channelId, workspace.remote_id);
    if ('error' in result) {
      onProgress(current);
      return result;
    }
    current = withStatus(current, workspace, 'saved');
    onProgress(current);
  }
  for (const workspace of workspaces.filter(({status}) => status === 'removed')) {
    const result = await unshareChannelFromRemote(serverUrl, channelId, workspace.remote_id);
    if ('error' in result) {
      return result;
    }
    current = without(current, workspace);
    onProgress(current);
  }
  return {};
}
