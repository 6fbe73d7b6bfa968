import {createRun, disableRuns, enableRuns} from '@chat_server/state/run';
import {signedInServer} from '@test/signed_in_server';

import {parseAndHandleDeepLink} from '@/managers/navigation/deep_links';
import {connectRouter} from '@/managers/navigation/root';
import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';

import {getTactoraRunById} from './queries';
import {handleTactoraReconnect} from './reconnect';

test.each([
  {situation: 'is not stored yet', opens: true},
  {situation: 'cannot be fetched just now', status: 500, opens: true, isStored: false},
  {situation: 'stands in a channel that the user may not see', channelId: 'private', text: "You don't have permission"},
  {situation: 'is on a server that has switched the plugin off', isOff: true, text: 'either not enabled'},
])(
  'a link to a run that $situation',
  async ({channelId = 'channel', isOff, status, opens = false, isStored = opens, text}) => {
    const {serverUrl, database, server} = await signedInServer();
    server.addChannel({id: 'private', type: 'P', members: ['bob']});
    enableRuns(server.state);
    const fields = {name: 'Release', channel_id: channelId, team_id: 'team', owner_user_id: 'other'};
    const {id} = createRun(server.state, fields, []);
    if (isOff) {
      disableRuns(server.state);
    }
    await handleTactoraReconnect(serverUrl);
    testDevice.router.setStack('(home)');
    if (status) {
      server.answerWith(status, id);
    }
    const subscription = connectRouter(testDevice.router.port);

    await parseAndHandleDeepLink(`${serverUrl}/tactoras/runs/${id}`, {intl: getIntlShape()});

    expect(testDevice.alerts.current()?.message).toEqual(text && expect.stringContaining(text));
    expect(testDevice.router.moves().map(({pathname}) => pathname)).toEqual(
      opens ? ['/(authenticated)/tactora_run'] : [],
    );
    expect(Boolean(await getTactoraRunById(database, id))).toBe(isStored);
    subscription.remove();
  },
);
