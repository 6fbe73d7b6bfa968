import {testRequests} from '@test/requests';

const dialog = {
  callback_id: 'k',
  state: '',
  user_id: '',
  channel_id: 'c1',
  team_id: 't1',
  submission: {a: 1},
  cancelled: false,
};

testRequests([
  [(c) => c.getCommandsList('t1'), 'GET /api/v4/commands?team_id=t1'],
  [(c) => c.getAutocompleteCommandsList('t1'), 'GET /api/v4/teams/t1/commands/autocomplete?page=0&per_page=60'],
  [
    (c) => c.getCommandAutocompleteSuggestionsList('/aw', 't1', 'c1'),
    'GET /api/v4/teams/t1/commands/autocomplete_suggestions?user_input=%2Faw&team_id=t1&channel_id=c1',
  ],
  [
    (c) => c.executeCommand('/away', {channel_id: 'c1'}),
    'POST /api/v4/commands/execute',
    {command: '/away', channel_id: 'c1'},
  ],
  [(c) => c.addCommand({trigger: 'roll'}), 'POST /api/v4/commands', {trigger: 'roll'}],
  [(c) => c.submitInteractiveDialog(dialog), 'POST /api/v4/actions/dialogs/submit', dialog],
  [(c) => c.lookupInteractiveDialog(dialog), 'POST /api/v4/actions/dialogs/lookup', dialog],
]);
