import {createRun, enableRuns} from '@chat_server/state/run';
import {answerAlert} from '@test/alerts';
import {pressHeaderButton} from '@test/header_button';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';

import {RenameRun} from './rename_run';

test('a summary that could not be saved can be sent again, also after its form has been left', async () => {
  const situation = await signedInServer();
  const {server} = situation;
  enableRuns(server.state);
  const place = {channel_id: 'channel', team_id: 'team', owner_user_id: 'user'};
  const run = createRun(server.state, {name: 'Release', ...place}, []);
  renderInApp(<RenameRun tactoraRunId={run.id} currentTitle='Release' currentSummary='' canEditSummary />, situation);
  fireEvent.changeText(screen.getByLabelText('Summary'), 'All that we plan');
  server.answerWith(403, 'PATCH', {times: 1});
  const release = server.stall('/runs/', {times: 1});
  pressHeaderButton();
  screen.unmount();
  release();
  await answerAlert('Try Again');
  await waitFor(() => expect(run.summary).toBe('All that we plan'));
});
