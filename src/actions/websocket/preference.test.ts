import {connectedServer} from '@test/connected_server';
import {hearEvents} from '@test/events';
import {aPost, aPreference} from '@test/fixtures';
import {listenTo} from '@test/listening';
import {signedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {switchToGlobalThreads} from '@/actions/local/team_screen';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {handleCRTToggled, saveCollapsedThreads} from '@/actions/remote/collapsed_threads';
import {deleteSavedPost, savePostPreference} from '@/actions/remote/preference';
import {handleReconnect} from '@/actions/remote/sync/reconnect';
import {Events} from '@/constants/events';
import {getMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getPostById} from '@/database/queries/post';
import {querySavedPostsPreferences} from '@/database/queries/preference';
import {getCurrentChannelId} from '@/database/queries/system';
import {NavigationStore} from '@/managers/navigation/store';
import {setCurrentThreadId} from '@/managers/reading';
import * as slots from '@/managers/websocket/slots';
import {testDevice} from '@/platform/testing';
import type {RawPreference} from '@/types/preference';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {delay} from '@/utils/promises';

const saved = (name: string) => aPreference({category: 'flagged_post', name});
const listing = (...preferences: RawPreference[]) => ({preferences: JSON.stringify(preferences)});
const THREADS_OFF = aPreference({name: 'collapsed_reply_threads', value: 'off'});

test('posts saved elsewhere are fetched, but the echo of one just unsaved here is dropped', async () => {
  const {serverUrl, database, server} = await signedInServer({posts: [aPost({id: 'unsaved'}), aPost({id: 'stored'})]});
  await savePostPreference(serverUrl, 'unsaved');
  await deleteSavedPost(serverUrl, 'unsaved');
  server.addPost(aPost({id: 'new'}));
  server.reset();
  await hearEvents(server, () => {
    server.emit('preference_changed', {preference: JSON.stringify(saved('unsaved'))});
    server.emit('preferences_changed', listing(saved('stored'), saved('new')));
    server.emit('preferences_deleted', listing(saved('stored')));
  });
  expect((await querySavedPostsPreferences(database).fetch()).map(({name}) => name)).toEqual(['new']);
  expect((await server.waitForRequest()).path).toBe('/api/v4/posts/new');
  EphemeralStore.clearRecentlyUnsavedSavedPost(serverUrl, 'unsaved');
});

test('switching collapsed threads drops the stored posts but the open one, and synchronises', async () => {
  const posts = [aPost(), aPost({id: 'open'})];
  const {database, server} = await signedInServer({config: {CollapsedThreads: 'default_on'}, posts});
  setCurrentThreadId('open');
  const toggled = new Promise((resolve) => listenTo(Events.CRT_TOGGLED, resolve));
  server.state.posts.all().forEach((post) => (post.delete_at = 5));
  await hearEvents(server, () => server.as('alice').request('PUT', '/api/v4/users/me/preferences', [THREADS_OFF]));
  expect(await toggled).toBe(true);
  expect(await getPostById(database, 'post')).toBeUndefined();
  expect(await getPostById(database, 'open')).toBeDefined();
  expect(await getMyChannel(database, 'channel')).toBeDefined();
});

test('an open thread has its replies again once another device has turned collapsed threads off', async () => {
  const {database, server} = await signedInServer({
    config: {CollapsedThreads: 'default_on'},
    posts: [aPost({id: 'open'}), aPost({id: 'reply', root_id: 'open'})],
  });
  NavigationStore.updateFromNavigationState({routes: [{name: 'thread'}]});
  setCurrentThreadId('open');
  const toggled = new Promise((resolve) => listenTo(Events.CRT_TOGGLED, resolve));
  await hearEvents(server, () => server.as('alice').request('PUT', '/api/v4/users/me/preferences', [THREADS_OFF]));
  await toggled;
  NavigationStore.reset();
  expect(await getPostById(database, 'reply')).toBeDefined();
});

test('a tablet that shows the list of threads shows a channel once another device has turned them off', async () => {
  testDevice.facts.setTablet(true);
  const {serverUrl, database, server} = await signedInServer({config: {CollapsedThreads: 'default_on'}});
  await switchToChannelById(serverUrl, 'channel');
  await switchToGlobalThreads(serverUrl);
  await hearEvents(server, () => server.as('alice').request('PUT', '/api/v4/users/me/preferences', [THREADS_OFF]));
  await waitFor(async () => expect(await getCurrentChannelId(database)).toBe('channel'));
});

test('a choice of threads that the server overrules leaves the stored posts', async () => {
  const {database, server} = await signedInServer({config: {CollapsedThreads: 'always_on'}, posts: [aPost()]});
  await hearEvents(server, () => server.emit('preferences_changed', listing(THREADS_OFF)));
  await delay(100);
  expect(await getPostById(database, 'post')).toBeDefined();
});

test('when the synchronisation after such a switch fails, it is repeated', async () => {
  const {serverUrl, database, server} = await connectedServer();
  slots.handleReconnect.fill(handleReconnect);
  server.answerWith(400, '/config/client');
  await handleCRTToggled(serverUrl);
  expect(await getMyChannel(database, 'channel')).toBeUndefined();

  server.reset();
  await waitFor(async () => expect(await getMyChannel(database, 'channel')).toBeDefined());
});

test('a preference that changes during a synchronisation outlasts its older answer', async () => {
  const {serverUrl, database, server} = await signedInServer({posts: [aPost({id: 'old'}), aPost({id: 'new'})]});
  const change = (method: 'PUT' | 'POST', path: string, id: string) =>
    server.as('alice').request(method, `/api/v4/users/me/${path}`, [saved(id)]);
  change('PUT', 'preferences', 'old');
  const release = server.stall('/teams/team/channels');
  const synchronising = handleReconnect(serverUrl);
  await server.waitForRequest('/teams/team/channels');
  await hearEvents(server, () => [change('PUT', 'preferences', 'new'), change('POST', 'preferences/delete', 'old')]);
  release();
  await synchronising;
  await server.waitForRequest('/users/user/groups');

  const savedIds = async () => (await querySavedPostsPreferences(database).fetch()).map(({name}) => name);
  await waitFor(async () => expect(await savedIds()).toEqual(['new']));
});

test('threads that are switched over during a synchronisation stay so', async () => {
  const {serverUrl, database, server} = await connectedServer({config: {CollapsedThreads: 'default_on'}});
  server.as('alice').request('PUT', '/api/v4/users/me/preferences', [{...THREADS_OFF, value: 'on'}]);
  const release = server.stall('/teams/team/channels', {times: 1});
  const synchronising = handleReconnect(serverUrl);
  await server.waitForRequest('/teams/team/channels');
  await saveCollapsedThreads(serverUrl, false);
  release();
  await synchronising;
  await waitFor(async () => expect(await getIsCRTEnabled(database)).toBe(false));
});
