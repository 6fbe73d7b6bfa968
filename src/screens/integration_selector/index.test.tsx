import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';

import {SettingsStore} from '@/managers/navigation/callbacks';

import {IntegrationSelector} from '.';

const options = [{text: 'Apple', value: 'a'}, {value: 'banana'}, {text: 'Đu đủ', value: 'd'}, {}];
const shown = (text: string | RegExp) => screen.findByText(text);

test.each([
  {name: 'an option that has only a value', props: {options}, row: 'banana', item: {text: 'banana', value: 'banana'}},
  {
    name: 'an option searched in capitals',
    props: {options},
    term: 'APP',
    row: 'Apple',
    gone: 'banana',
    item: {value: 'a'},
  },
  {name: 'an option typed without accents', props: {options}, term: 'du du', row: 'Đu đủ', item: {value: 'd'}},
  {name: 'a dynamic option', props: {dataSource: 'dynamic', options}, row: 'Cherry', gone: 'Apple', item: {value: 'c'}},
  {name: 'a channel', props: {dataSource: 'channels'}, row: 'Far away', item: {id: 'far'}},
  {
    name: 'a searched channel',
    props: {dataSource: 'channels'},
    term: 'far',
    row: 'Far away',
    gone: 'Town Square',
    item: {id: 'far'},
  },
  {name: 'a user', props: {dataSource: 'users'}, term: 'zo', row: /Zoe/, item: {id: 'zoe'}},
])('hands back $name, once', async ({props, term = '', row, gone = 'nothing', item}) => {
  const signedIn = await signedInServer();
  signedIn.server.addChannel({id: 'far', name: 'far', display_name: 'Far away', team_id: 'team'});
  signedIn.server.addUser({id: 'zoe', username: 'zo', first_name: 'Zoe', last_name: 'Ray'});
  const onSelect = jest.fn();
  SettingsStore.setIntegrationsSelectCallback(onSelect);
  SettingsStore.setIntegrationsDynamicOptionsCallback(
    props.dataSource === 'dynamic' ? async () => [{text: 'Cherry', value: 'c'}] : undefined,
  );
  renderInApp(<IntegrationSelector title='Pick' {...props} />, signedIn);

  fireEvent.changeText(screen.getByPlaceholderText('Search'), term);
  const found = await shown(row);
  expect(screen.queryByText(gone)).toBeNull();
  fireEvent.press(found);
  fireEvent.press(found);
  expect(onSelect.mock.calls).toEqual([[expect.objectContaining(item)]]);
});

test('whoever offers dynamic options is asked for what is typed, in lower case', async () => {
  const ask = jest.fn(async (typed: string) => [typed ? {text: 'Cherry', value: 'c'} : {text: 'Apple', value: 'a'}]);
  SettingsStore.setIntegrationsDynamicOptionsCallback(ask);
  renderInApp(<IntegrationSelector title='Pick' dataSource='dynamic' />, await signedInServer());
  await shown('Apple');
  fireEvent.changeText(screen.getByPlaceholderText('Search'), 'Red');
  await shown('Cherry');
  expect(ask.mock.calls).toEqual([[''], ['red']]);
  expect(screen.queryByText('Apple')).toBeNull();
});

test('an integration that answers with all of its options, whatever is typed, is searched here', async () => {
  SettingsStore.setIntegrationsDynamicOptionsCallback(async () => [
    {text: 'Apple', value: 'a'},
    {text: 'Cherry', value: 'c'},
  ]);
  renderInApp(<IntegrationSelector title='Pick' dataSource='dynamic' />, await signedInServer());
  await shown('Apple');
  fireEvent.changeText(screen.getByPlaceholderText('Search'), 'CHER');
  await waitFor(() => expect(screen.queryByText('Apple')).toBeNull());
  expect(screen.getByText('Cherry')).toBeVisible();
});

test('options that could not be had are asked for again', async () => {
  const answers = [undefined, [{text: 'Cherry', value: 'c'}]];
  SettingsStore.setIntegrationsDynamicOptionsCallback(async () => answers.shift());
  renderInApp(<IntegrationSelector title='Pick' dataSource='dynamic' />, await signedInServer());
  fireEvent.press(await shown('Retry'));
  expect(await shown('Cherry')).toBeVisible();
});
