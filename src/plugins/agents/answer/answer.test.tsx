/*
 * Runs the agent's answer in the app against a test server, from the question to what stands on
 * the screen. `ask` signs in, posts the question, waits until the reply is in the app's database
 * and mounts it. The tests then press buttons, make the server refuse or stall requests, and wait
 * for texts to come or go. Before a test checks that something is missing, it first waits for a
 * sign that the answer has got far enough.
 */
import type {ChatServer} from '@chat_server/server';
import {answerAlert} from '@test/alerts';
import {connectedServer} from '@test/connected_server';
import {renderInApp} from '@test/render';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {AGENT_POST_TYPES} from '@/constants/agent';
import {AGENTS_PLUGIN_ID} from '@/constants/plugins';
import {Screens} from '@/constants/screens';
import {getPostById} from '@/database/queries/post';
import {SnackBarStore} from '@/managers/snack_bar';
import {delay} from '@/utils/promises';
import {forgetServer} from '@/utils/server_memory';

import {refetchConversation} from '../conversation';
import {AgentPost} from '../post_views';

/** The app ignores a second press that follows sooner. */
const DOUBLE_PRESS_MS = 800;
/**
 * Far above the library's usual second, because an answer passes through server, socket and
 * database before it shows.
 */
const eventually = (check: () => unknown) => waitFor(check, {timeout: 20_000});
const shows = (text: string | RegExp) => eventually(() => screen.getAllByText(text));
const countOf = (text: string | RegExp) => screen.queryAllByText(text).length;
/**
 * Several tools may show the same button. The first one is pressed, so the others still wait
 * afterwards.
 */
const press = async (text: string) => {
  await shows(text);
  fireEvent.press(screen.getAllByText(text)[0]);
};

/** Somebody asks the agent in the channel, and alice sees the answer. */
async function ask(question: string, {by = 'alice', keepsConversations = true, isDirect = false} = {}) {
  const signedIn = await connectedServer({
    prepare: (server) => {
      server.addAgent({keepsConversations});
      // Tests that need a slow agent raise this later, once the first answer is there.
      server.state.agentPace = 0;
    },
  });
  const {server, database} = signedIn;
  const channelId = isDirect ? server.addConversation(by, 'ai-bot').id : 'channel';
  const asked = server.as(by).post(channelId, `@ai-bot ${question}`);
  // The empty string stands for a reply that does not exist yet, so the wait below simply tries
  // again.
  const answerOf = ({state}: ChatServer) =>
    state.posts.all().find(({root_id, type}) => root_id === asked.id && type === AGENT_POST_TYPES.LLMBOT)?.id ?? '';
  await eventually(async () => expect(await getPostById(database, answerOf(server))).toBeDefined());
  const id = answerOf(server);
  const show = async () => {
    // Read anew at each call, so that a test which mounts the answer a second time gets the post
    // as it is stored by then.
    const post = await getPostById(database, id);
    return post && renderInApp(<AgentPost post={post} currentUserId='user' location={Screens.CHANNEL} />, signedIn);
  };
  await show();
  return {...signedIn, id, show};
}

// Runs the four tests inside twice, since the user must see the same whether or not the agent
// keeps conversations.
describe.each([true, false])('With an agent that keeps conversations: %s', (keepsConversations) => {
  test('what the user accepts runs, and only what is shared gets into the answer', async () => {
    await ask('Add a task: sing', {keepsConversations});
    await press('Accept all');
    await shows('Review tool response');
    await press('Keep private');
    // Only the other tool still waits.
    await eventually(() => expect(countOf('Share')).toBe(1));
    await press('Share');
    await shows('Done. This is what I got back:');
    // The agent must have finished before the checks below. Otherwise the private result could
    // still turn up after the test had found it missing.
    await eventually(() => expect(countOf('Stop Generating')).toBe(0));
    screen.getByText('You will be reminded tomorrow.');
    expect(countOf(/"title":"sing"/)).toBe(0);
  });

  test('others neither decide nor learn what the tools are given', async () => {
    await ask('Add a task: sing', {by: 'bob', keepsConversations});
    await shows('Create Task');
    // Buttons and arguments could appear late, so their absence counts only once the answer is
    // complete.
    await eventually(() => expect(countOf('Generating response...')).toBe(0));
    for (const text of ['Accept', 'Accept all', 'Stop Generating', 'Regenerate', /sing/]) {
      expect(countOf(text)).toBe(0);
    }
  });

  test('a silent agent can be stopped, also after a refusal', async () => {
    const {server, id} = await ask('silence', {keepsConversations});
    await shows(/One moment/);
    server.emit('custom_tavrinelle-ai_postupdate', {post_id: id, next: 'One moment, I am'}, {channel_id: 'channel'});
    // Only the first request to stop is refused. The button must outlast that, because the answer
    // goes on until the server agrees.
    server.answerWith(500, '/stop', {times: 1});
    await press('Stop Generating');
    await eventually(() => expect(SnackBarStore.get()?.barType).toBe('AGENT_STOP_ERROR'));
    await act(() => delay(DOUBLE_PRESS_MS));
    await press('Stop Generating');
    await eventually(() => expect(countOf('Stop Generating')).toBe(0));
  });

  test('an agent that answers anew is seen to be at work, and can be stopped, also while it thinks', async () => {
    const {server, database, id} = await ask('help', {keepsConversations, isDirect: true});
    await press('Regenerate');
    // Set between the press and the confirmation: the first answer was quick, and the new one
    // stays in its thinking phase for the rest of the test.
    server.state.agentPace = 60_000;
    await answerAlert('Regenerate');
    // The emptied message shows that the new answer has begun and that the app knows of it.
    await eventually(async () => expect((await getPostById(database, id))?.message).toBe(''));
    await act(() => delay(100));
    expect([countOf('Generating response...'), countOf('Stop Generating')]).toEqual([1, 1]);
  });
});

test('What could not be loaded while the plugin was being updated shows once it is back', async () => {
  const {server, serverUrl, id} = await ask('Add a task: sing', {isDirect: true});
  await shows('Accept all');
  // The failure has no limit of times, so it holds until `reset`, however often the app tries.
  server.answerWith(404, '/conversations/');
  await act(() => refetchConversation(serverUrl, String(server.state.posts.require(id).props.conversation_id)));
  await shows('Failed to load conversation data');
  server.reset();
  server.emit('plugin_enabled', {manifest: {id: AGENTS_PLUGIN_ID, version: '2.0.0'}});
  await eventually(() => expect(countOf('Failed to load conversation data')).toBe(0));
});

// The server fails once and sends no event afterwards, so it is the new mounting that has to bring
// about the second fetch.
test('An answer that could not be loaded is fetched when it shows again', async () => {
  const {server, serverUrl, id, show} = await ask('Add a task: sing');
  await shows('Accept all');
  server.answerWith(404, '/conversations/', {times: 1});
  await act(() => refetchConversation(serverUrl, String(server.state.posts.require(id).props.conversation_id)));
  await shows('Failed to load conversation data');
  screen.unmount();
  await show();
  await eventually(() => expect(countOf('Failed to load conversation data')).toBe(0));
});

test('A refused decision can be made again', async () => {
  const {server} = await ask('Add a task: sing', {isDirect: true});
  await shows('Reject all');
  server.answerWith(500, '/tool_call');
  await press('Reject all');
  await eventually(() => expect(SnackBarStore.get()?.barType).toBe('AGENT_TOOL_APPROVAL_ERROR'));
  server.reset();
  await press('Reject all');
  await shows(/As you like/);
});

test('The end of an answer stays in sight until its conversation has been fetched', async () => {
  const {server, database, id} = await ask('Add a task: sing', {isDirect: true});
  await shows('Accept all');
  const release = server.stall('/conversations/');
  await press('Accept all');
  // The stored post already has its final text while the request for the conversation is still
  // held back. In this gap the end of the answer must show exactly once, neither missing nor
  // doubled.
  await eventually(async () => expect((await getPostById(database, id))?.message).toMatch(/^Done/));
  await act(() => delay(200));
  expect(countOf(/^Done/)).toBe(1);
  release();
});

test('What the agent told one user is gone with the session, also what was still on its way', async () => {
  const {server, serverUrl, id} = await ask('Add a task: sing');
  await shows('Accept all');
  const release = server.stall('/conversations/');
  const fetching = refetchConversation(serverUrl, String(server.state.posts.require(id).props.conversation_id));
  // The order matters: the session is forgotten while the fetch hangs, and only then is the reply
  // let through. It must not bring the tool calls back.
  act(() => forgetServer(serverUrl));
  release();
  await act(() => fetching);
  expect(countOf('Create Task')).toBe(0);
});
