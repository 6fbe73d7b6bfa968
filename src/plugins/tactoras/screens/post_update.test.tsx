import {createRun, enableRuns} from '@chat_server/state/run';
import {answerAlert} from '@test/alerts';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';
import type {ReactElement} from 'react';

import {testDevice} from '@/platform/testing';

import {PostUpdate} from './post_update';

async function writeUpdate(text: string) {
  const situation = await signedInServer();
  const {state} = situation.server;
  enableRuns(state);
  const place = {channel_id: 'channel', team_id: 'team', owner_user_id: 'user'};
  const run = createRun(state, {name: 'Release', ...place}, [{title: 'Before', items: [{title: 'A'}]}]);
  const open = () => renderInApp(<PostUpdate tactoraRunId={run.id} />, situation);
  const form = open();
  fireEvent.changeText(await screen.findByLabelText('Update message'), text);
  const updates = () =>
    state.postsInChannel
      .of('channel')
      .filter(({type}) => type)
      .map(({message}) => message);
  return {...situation, run, form, open, updates};
}

/** The button stands in the router's header. */
function pressPost() {
  const button = testDevice.router.options().headerRight?.({}) as ReactElement<{onPress: () => void}>;
  act(() => button.props.onPress());
}

test('an update goes out, and finishes the run when asked to', async () => {
  const {run, updates} = await writeUpdate('On time');
  fireEvent.press(
    screen.getByTestId('tactoras.post_update.selector.also_mark_run_as_finished.row', {includeHiddenElements: true}),
  );
  pressPost();
  await answerAlert('Finish');
  await waitFor(() => expect(run.current_status).toBe('Finished'));
  expect(updates()).toEqual(['On time']);
});

test('a refused update can be sent again, and until then the next opening has its text', async () => {
  const {server, form, open, updates} = await writeUpdate('On time');
  const mend = server.answerWith(403, 'POST');
  pressPost();
  form.unmount();
  expect((await answerAlert('Cancel')).buttons).toContain('Try Again');
  open();
  expect(await screen.findByDisplayValue('On time')).toBeTruthy();
  mend();
  pressPost();
  await waitFor(() => expect(updates()).toEqual(['On time']));
});
