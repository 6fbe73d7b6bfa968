/*
 * Tests the form for status updates against a simulated server, from typing to the posts that
 * arrive there. `writeUpdate` prepares a run with one open task and a filled form, and the tests
 * then press the header button and answer the alerts. They cover finishing a run with consent, and
 * keeping the text when the server refuses.
 */
import {createRun, enableRuns} from '@chat_server/state/run';
import {answerAlert} from '@test/alerts';
import {pressHeaderButton} from '@test/header_button';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {Screens} from '@/constants/screens';
import {connectRouter} from '@/managers/navigation/root';
import {testDevice} from '@/platform/testing';

import {PostUpdate} from './post_update';

beforeAll(() => connectRouter(testDevice.router.port));

/**
 * Returns `open` besides the mounted form, so that a test can open the form again for the same run
 * and server.
 */
async function writeUpdate(text: string) {
  const situation = await signedInServer();
  const {state} = situation.server;
  enableRuns(state);
  const place = {channel_id: 'channel', team_id: 'team', owner_user_id: 'user'};
  const run = createRun(state, {name: 'Release', ...place}, [{title: 'Before', items: [{title: 'A'}]}]);
  const open = () => renderInApp(<PostUpdate tactoraRunId={run.id} />, situation);
  const form = open();
  fireEvent.changeText(await screen.findByLabelText('Update message'), text);
  // Counts only posts that have a type, which leaves plain messages in the channel out.
  const updates = () =>
    state.postsInChannel
      .of('channel')
      .filter(({type}) => type)
      .map(({message}) => message);
  return {...situation, run, form, open, updates};
}

test('an update goes out, and finishes the run when the user has asked and agreed', async () => {
  testDevice.router.setStack('(home)', Screens.TACTORA_POST_UPDATE);
  const {run, updates} = await writeUpdate('On time');
  fireEvent.press(
    screen.getByTestId('tactoras.post_update.selector.also_mark_run_as_finished.row', {includeHiddenElements: true}),
  );
  pressHeaderButton();
  await answerAlert('Cancel');
  // Gives pending work a chance to run. Without it, the check that the form stayed open could pass
  // before a wrong move had happened.
  await act(async () => {});
  expect(testDevice.router.moves()).toEqual([]);
  pressHeaderButton();
  await answerAlert('Finish');
  await waitFor(() => expect(run.current_status).toBe('Finished'));
  expect(updates()).toEqual(['On time']);
  expect(testDevice.router.moves()).toEqual([{kind: 'back'}]);
});

test('a refused update can be sent again, and until then the next opening has its text', async () => {
  const {server, form, open, updates} = await writeUpdate('On time');
  // Refuses POST requests until `mend` is called.
  const mend = server.answerWith(403, 'POST');
  pressHeaderButton();
  // The form is gone before the alert is answered, so the offer to retry must not depend on a
  // mounted form.
  form.unmount();
  expect((await answerAlert('Cancel')).buttons).toContain('Try Again');
  // Declining the retry leaves the text in the store of unsent updates, from where the new form
  // takes it.
  open();
  expect(await screen.findByDisplayValue('On time')).toBeTruthy();
  mend();
  pressHeaderButton();
  await waitFor(() => expect(updates()).toEqual(['On time']));
});
