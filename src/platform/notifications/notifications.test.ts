/*
 * Delivers the same seven notices for every case, removes those of one scope and compares what is
 * left. The cases cover a server, a channel and a thread, with payloads that name the server by
 * address or by id.
 */
import {testDevice} from '@/platform/testing';

import {notifications} from './index';

const DELIVERED = {
  root: {server_url: 'a', channel_id: 'c', post_id: 't', is_crt_enabled: 'true'},
  reply: {server_url: 'a', channel_id: 'c', root_id: 't', is_crt_enabled: 'true'},
  flatReply: {server_url: 'a', channel_id: 'c', root_id: 'f', is_crt_enabled: 'false'},
  elsewhere: {server_url: 'a', channel_id: 'd'},
  otherServer: {server_url: 'b', channel_id: 'c'},
  byId: {server_id: 'id of a', channel_id: 'e'},
  otherById: {server_id: 'id of b', channel_id: 'e'},
};

beforeEach(() => testDevice.reset());

// With threads on, a reply belongs to its thread and not to its channel: clearing channel `c`
// takes `root` and `flatReply` but leaves `reply`. Clearing thread `t` takes `root` by its
// `post_id` and `reply` by its `root_id`.
test.each([
  {scope: {serverUrl: 'a', serverId: 'id of a'}, left: ['otherServer', 'otherById']},
  {scope: {serverUrl: 'a', channelId: 'c'}, left: ['reply', 'elsewhere', 'otherServer', 'byId', 'otherById']},
  {scope: {serverUrl: 'a', threadId: 't'}, left: ['flatReply', 'elsewhere', 'otherServer', 'byId', 'otherById']},
])('removing the notices of $scope leaves $left', ({scope, left}) => {
  Object.entries(DELIVERED).forEach(([identifier, payload]) =>
    testDevice.notifications.receive({identifier, payload: {type: 'message', ...payload}}, 'background'),
  );
  notifications.removeDelivered(scope);
  expect(testDevice.notifications.delivered.map(({identifier}) => identifier)).toEqual(left);
});
