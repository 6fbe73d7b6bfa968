import {answerAlert} from '@test/alerts';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {getChannelById} from '@/database/queries/channel';

import {Archive} from './archive';
import {ConvertPrivate} from './convert_private';

test.each([
  {name: 'archived', Row: Archive, answer: 'No', isArchived: false, type: 'O'},
  {name: 'archived', Row: Archive, answer: 'Yes', isArchived: true, type: 'O'},
  {name: 'made private', Row: ConvertPrivate, answer: 'No', isArchived: false, type: 'O'},
  {name: 'made private', Row: ConvertPrivate, answer: 'Yes', isArchived: false, type: 'P'},
])('asked whether a channel is to be $name, the user says $answer', async ({Row, answer, isArchived, type}) => {
  const signedIn = await signedInServer({prepare: (server) => server.addChannel({id: 'mine', admins: ['alice']})});
  const {server, database, client} = signedIn;
  const channel = await getChannelById(database, 'mine');
  renderInApp(<>{channel && <Row channel={channel} />}</>, signedIn);
  fireEvent.press(screen.getByRole('button'));
  await answerAlert(answer);
  // Any request that the answer causes has reached the server before this one.
  await act(() => client.getMe());

  await waitFor(() => {
    const mine = server.state.channels.require('mine');
    expect([mine.delete_at > 0, mine.type]).toEqual([isArchived, type]);
  });
});
