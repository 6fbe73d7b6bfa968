import {type ActionResult, localAction} from '@/actions/frame';
import type {MyChannelModel} from '@/database/models/my_channel';
import type {PrepareOption} from '@/database/operator/base';
import {getMyChannel} from '@/database/queries/channel';

import {storeOrPrepare} from './batch';

export type Member = {member: MyChannelModel};

/** All actions that change the user's own row of a channel go through here. */
export function changeMyChannel<Changed extends Partial<Member>>(
  name: string,
  serverUrl: string,
  channelId: string,
  {prepareRecordsOnly}: PrepareOption,
  prepare: (member: MyChannelModel) => Changed,
): Promise<ActionResult<Changed>> {
  return localAction(name, serverUrl, async ({database, operator}) => {
    const member = await getMyChannel(database, channelId);
    if (!member) {
      return {error: 'not a member'};
    }
    const changed = prepare(member);
    await storeOrPrepare(operator, [changed.member], name, {prepareRecordsOnly});
    return changed;
  });
}
