import type {ChatServer} from '@chat_server/server';
import {isTeamMember} from '@chat_server/state/access';
import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {acceptPrompt, declinePrompt, loadPermalink, loadStored, type Outcome} from './load';

const OLD_SERVER = {Version: '6.7.0'};

/** An open team without alice, and a post in it. */
function addFarTeam(server: ChatServer) {
  server.addTeam({id: 'far', name: 'far', display_name: 'Far', allow_open_invite: true, members: ['bob']});
  server.addChannel({id: 'there', team_id: 'far', display_name: 'There'});
  server.addPost({id: 'linked', channel_id: 'there', user_id: 'other'});
}

const isInFarTeam = (server: ChatServer) => isTeamMember(server.state, 'far', 'user');
const idsOf = (outcome: Outcome) => ('posts' in outcome ? outcome.posts.map(({id}) => id).join(' ') : outcome);

function promptOf(outcome: Outcome) {
  if ('prompt' in outcome) {
    return outcome.prompt;
  }
  throw new Error(`No prompt, but ${Object.keys(outcome).join()}`);
}

test.each([
  {name: 'in its channel', root_id: '', linked: 'p7', shown: 'p12 p11 p10 p9 p8 p7 p6 p5 p4 p3 p2'},
  {name: 'in its thread', root_id: 'p0', linked: 'p11', shown: 'p13 p12 p11 p10 p9 p8 p7 p6'},
  {name: 'without the first message of its thread', root_id: 'gone', linked: 'p7', shown: 'p7 p0'},
])('shows a post that is not stored among its neighbours $name', async ({root_id, linked, shown}) => {
  const app = await signedInServer({config: {CollapsedThreads: 'always_on'}});
  for (let n = 0; n < 14; n++) {
    app.server.addPost({id: `p${n}`, channel_id: 'channel', create_at: 1000 + n, root_id: n ? root_id : ''});
  }
  expect(idsOf(await loadPermalink(app, linked))).toBe(shown);
});

test.each([[[]], [[aPost()]]])('a server in trouble leaves what is stored, and no post is lost (%#)', async (posts) => {
  const app = await signedInServer({posts});
  app.server.answerWith(503);
  expect(await loadPermalink(app, 'post')).toEqual({unanswered: true});
  expect((await loadStored(app, 'post'))?.map(({id}) => id) ?? []).toEqual(posts.map(({id}) => id));
});

test('joins nothing before the user agrees, and leaves the team again when the channel refuses', async () => {
  const app = await signedInServer({prepare: addFarTeam});
  const prompt = promptOf(await loadPermalink(app, 'linked', 'far'));
  expect(prompt).toMatchObject({channelName: 'There', teamName: 'Far', needsTeamJoin: true, isPrivate: false});
  expect(isInFarTeam(app.server)).toBe(false);

  app.server.answerWith(403, 'POST /api/v4/channels/there/members', {times: 1});
  expect(await acceptPrompt(app.serverUrl, prompt)).toBe('channel');
  expect(isInFarTeam(app.server)).toBe(false);

  expect(await acceptPrompt(app.serverUrl, prompt)).toBeUndefined();
  expect(idsOf(await loadPermalink(app, 'linked'))).toContain('linked');
});

test('a public channel is no private one because the team that the user belongs to is invite-only', async () => {
  const app = await signedInServer({prepare: addFarTeam});
  app.server.addTeam({id: 'far', allow_open_invite: false, type: 'I', members: ['alice']});
  expect(promptOf(await loadPermalink(app, 'linked', 'far'))).toMatchObject({needsTeamJoin: false, isPrivate: false});
});

test('on an old server joins the team to look, and leaves it when the user declines or the post is gone', async () => {
  const app = await signedInServer({prepare: addFarTeam, config: OLD_SERVER});
  const prompt = promptOf(await loadPermalink(app, 'linked', 'far'));
  expect(isInFarTeam(app.server)).toBe(true);
  await declinePrompt(app.serverUrl, prompt);
  expect(isInFarTeam(app.server)).toBe(false);

  expect(await loadPermalink(app, 'gone', 'far')).toEqual({notFound: true});
  expect(isInFarTeam(app.server)).toBe(false);
});

test('shows the post in a team that was joined on another device, and stays in it', async () => {
  const app = await signedInServer({prepare: addFarTeam});
  app.server.addTeam({id: 'far', members: ['alice']});
  app.server.as('alice').join('there');
  expect(idsOf(await loadPermalink(app, 'linked', 'far'))).toContain('linked');
  expect(isInFarTeam(app.server)).toBe(true);
});
