import {getLaunchPropsFromDeepLink, matchDeepLink, parseDeepLink} from './deep_links';

const id = 'a1'.repeat(13);
const token = 'b2'.repeat(32);
const inTeam = {serverUrl: 'host', teamName: 'team-a'};

test.each([
  ['host/team-a/channels/town-square/?x=1#y', 'Channel', {...inTeam, channelName: 'town-square'}],
  ['host:8065/chat/team-a/channels/x', 'Channel', {...inTeam, serverUrl: 'host:8065/chat', channelName: 'x'}],
  ['host/team-a/messages/@ann.lee', 'DirectMessage', {...inTeam, userName: 'ann.lee'}],
  ['host/team-a/messages/%40ann', 'DirectMessage', {...inTeam, userName: 'ann'}],
  ['host/team-a/messages/abc', 'GroupMessage', {...inTeam, channelName: 'abc'}],
  [`host/team-a/pl/${id}`, 'Permalink', {...inTeam, postId: id}],
  [`host/tactoras/tactoras/${id}`, 'Tactoras', {serverUrl: 'host', tactoraId: id}],
  [`host/tactoras/runs/${id}`, 'TactoraRuns', {serverUrl: 'host', tactoraRunId: id}],
  [`host/tactoras/runs/${id}/retrospective`, 'TactoraRunsRetrospective', {serverUrl: 'host', tactoraRunId: id}],
  [`host/login/one_time_link?a=1&t=${token}`, 'MagicLink', {serverUrl: 'host', token}],
  [`host/team-a/pl/${id.slice(1)}`, 'Invalid', undefined],
  [`host/team-a/pl/${id.toUpperCase()}`, 'Invalid', undefined],
  ['host/team-a/channels/..', 'Invalid', undefined],
  ['host/login', 'Invalid', undefined],
])('%s is read as %s, whatever its scheme', (address, type, data) => {
  for (const url of [`https://${address}`, `tavrinelle://${address}`]) {
    expect(parseDeepLink(url)).toEqual({type, data, url});
  }
});

test.each([
  ['host', 'host'],
  ['host:8065/login', 'host:8065'],
  ['host/login/anything', 'host'],
  ['host/a/signup', 'host/a'],
  ['host/a/login/b', 'host/a/login/b'],
  ['host/a/%2E%2E/b', 'host/a/b'],
  ['host/a/picture.png', undefined],
  ['host/login/one_time_link', undefined],
  [`host/login/one_time_link?t=${token}0`, undefined],
])('an app started by %s is led to the server %s', (address, serverUrl) => {
  const {extra, launchError} = getLaunchPropsFromDeepLink(`https://${address}`, {coldStart: true});
  expect([extra.data?.serverUrl, launchError]).toEqual([serverUrl, !serverUrl]);
});

test.each([
  {url: `/team-a/pl/${id}`, server: 'https://host', found: 'host'},
  {url: `@other/team-a/pl/${id}`, server: 'https://host', found: 'host/@other'},
  {url: `.other/team-a/pl/${id}`, server: 'https://host', found: 'host/.other'},
  {url: `other/team-a/pl/${id}?https://host`, server: 'https://host', found: 'host/other'},
  {url: `https://other/team-a/pl/${id}`, server: 'https://host', found: 'other'},
  {url: `tavrinelle://other/team-a/pl/${id}`, server: 'https://host', found: 'other'},
  {url: `x://other/team-a/pl/${id}`, server: 'https://host', found: undefined},
  {url: `https://other/team-a/pl/${id}`, server: '', found: undefined},
  {url: 'https://news.example/today', server: 'https://host', found: undefined},
])('in a message on "$server", $url belongs to $found', ({url, server, found}) => {
  expect(matchDeepLink(url, server)?.data.serverUrl).toBe(found);
});
