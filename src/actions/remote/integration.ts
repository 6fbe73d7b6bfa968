import {remoteAction} from '@/actions/frame';
import {setTriggerId} from '@/actions/slots';
import {getTeamIdOfChannel} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import type {Database} from '@/database/records/database';
import type {DialogSubmission} from '@/types/integration';

export function submitInteractiveDialog(serverUrl: string, submission: DialogSubmission) {
  return remoteAction('submitInteractiveDialog', serverUrl, async ({client, database}) => ({
    data: await client.submitInteractiveDialog(await withTeam(database, submission)),
  }));
}

/** Asks for the options of a dialog's element. */
export function lookupInteractiveDialog(serverUrl: string, lookup: DialogSubmission) {
  return remoteAction('lookupInteractiveDialog', serverUrl, async ({client, database}) => ({
    data: await client.lookupInteractiveDialog(await withTeam(database, lookup)),
  }));
}

/** Presses a button, or chooses from a menu, that an integration has put into a post. */
export function postActionWithCookie(
  serverUrl: string,
  postId: string,
  actionId: string,
  cookie: string,
  selectedOption?: string,
  query?: Record<string, string>,
  integrationFormat?: string,
) {
  return remoteAction('postActionWithCookie', serverUrl, async ({client, database}) => {
    // Read before the request, because the answer may come after the bot has removed its message.
    const post = await getPostById(database, postId);
    const data = await client.doPostActionWithCookie(
      postId,
      actionId,
      cookie,
      selectedOption,
      query,
      integrationFormat,
    );
    if (data.trigger_id) {
      setTriggerId(serverUrl, data.trigger_id, post?.channelId ?? '');
    }
    return {data};
  });
}

export function selectAttachmentMenuAction(serverUrl: string, postId: string, actionId: string, selected: string) {
  return postActionWithCookie(serverUrl, postId, actionId, '', selected);
}

async function withTeam(database: Database, request: DialogSubmission): Promise<DialogSubmission> {
  return {...request, team_id: await getTeamIdOfChannel(database, request.channel_id)};
}
