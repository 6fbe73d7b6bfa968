import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {screen} from '@testing-library/react-native';

import {Screens} from '@/constants/screens';
import {TACTORAS_UPDATE_STATUS_POST_TYPE} from '@/constants/tactora';
import {getPostById} from '@/database/queries/post';

import {StatusUpdatePost} from './post_views';

const PROPS = {
  authorUsername: 'bob',
  numTasks: 3,
  numTasksChecked: 1,
  participantIds: ['user', 'other'],
  tactoraRunId: 'run',
  runName: 'Release',
};

async function show(props: object) {
  const post = aPost({id: 'update', type: TACTORAS_UPDATE_STATUS_POST_TYPE, message: 'On time', props: {...props}});
  const situation = await signedInServer({posts: [post]});
  const stored = await getPostById(situation.database, 'update');
  if (!stored) {
    throw new Error('The post was not stored');
  }
  renderInApp(<StatusUpdatePost post={stored} location={Screens.CHANNEL} />, situation);
}

test.each(['Release', 'x](https://elsewhere.example) [y', 'half ]', 'a \\'])(
  'the name of the run "%s" leads to the run',
  async (runName) => {
    await show({...PROPS, runName});
    expect(await screen.findByText(runName)).toBeTruthy();
    expect(screen.getByText('On time')).toBeTruthy();
    expect(screen.getByText('2 participants')).toBeTruthy();
  },
);

test.each([{runName: undefined}, {numTasks: '3'}, {participantIds: ['user', 5]}])(
  'an update with %j says so and breaks nothing',
  async (change) => {
    await show({...PROPS, ...change});
    expect(await screen.findByText(/invalid properties/)).toBeTruthy();
  },
);
