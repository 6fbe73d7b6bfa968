import {answerAlert} from '@test/alerts';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, within} from '@testing-library/react-native';

import {QxBlocksComponentLibrary} from '.';

const write = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
const press = (section: string, text: string) =>
  fireEvent.press(within(screen.getByLabelText(section)).getByText(text));
const blocks = () => JSON.parse(screen.getByLabelText('JSON').props.value);

beforeEach(async () => {
  const app = await signedInServer();
  renderInApp(<QxBlocksComponentLibrary />, app);
  await screen.findByTestId('qx_blocks.button.component_library_demo');
});

test('edits in the tree rewrite the text', () => {
  write('JSON', '[{"type": "divider"}]');
  press('Add root block', 'Collapsible');
  press('Add child block', 'Divider');
  fireEvent(screen.getByLabelText('collapsed'), 'valueChange', false);
  fireEvent.press(screen.getByText('Move up'));
  expect(blocks()).toMatchObject([
    {header: [{text: 'Header'}], content: [{type: 'text'}, {type: 'divider'}], collapsed: false},
    {type: 'divider'},
  ]);

  fireEvent.press(screen.getByText('Remove block'));
  expect(blocks()).toEqual([{type: 'divider'}]);
  expect(screen.queryByText(/^Selected/)).toBeNull();
});

test('a half-typed property leaves the block alone, and a whole one reaches its action', async () => {
  press('Hierarchy', 'Sample action');
  write('text', '');
  write('query', '{"page"');
  expect(blocks()[1]).toEqual({
    type: 'button',
    text: 'Sample action',
    style: 'primary',
    action_id: 'component_library_demo',
  });

  write('query', '{"page": "2"}');
  fireEvent.press(screen.getByTestId('qx_blocks.button.component_library_demo'));
  expect((await answerAlert('OK')).message).toBe('action_id: component_library_demo\nquery: {"page":"2"}');
});

test.each([
  [' ', 'Enter JSON for the selected format.'],
  ['{}', 'Top-level JSON value must be an array of qx blocks.'],
])('the text "%s" shows an error in place of the editor', (text, error) => {
  write('JSON', text);
  expect(screen.getByText(error)).toBeTruthy();
  expect(screen.queryByText('Hierarchy')).toBeNull();
});
