import {aChannelMembership, aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {modelsOf} from '@/actions/frame';
import {MyChannelModel} from '@/database/models/my_channel';
import {TeamChannelHistoryModel} from '@/database/models/team_channel_history';

import {removeCurrentUserFromChannel, updateMyChannelFromWebsocket} from './channel_change';
import {addChannelToTeamHistory} from './team_history';

const PREPARE = {prepareRecordsOnly: true};

test.each([
  {
    name: 'the loss of a channel',
    prepare: (serverUrl: string) => removeCurrentUserFromChannel(serverUrl, 'channel', PREPARE),
    changed: TeamChannelHistoryModel,
  },
  {
    name: 'another choice of translation',
    prepare: (serverUrl: string) =>
      updateMyChannelFromWebsocket(serverUrl, aChannelMembership({autotranslation_disabled: true}), PREPARE),
    changed: MyChannelModel,
  },
])('$name can be prepared without a write', async ({prepare, changed}) => {
  const {serverUrl, database, operator} = await signedInServer({posts: [aPost()], currentChannelId: 'channel'});
  await addChannelToTeamHistory(operator, 'team', 'channel', {prepareRecordsOnly: false});
  const write = jest.spyOn(database, 'write');

  const models = modelsOf(await prepare(serverUrl));

  expect(write).not.toHaveBeenCalled();
  expect(models).toContainEqual(expect.any(changed));
});
