// The user stops, repeats and decides at random, here and on another device, while answers are late and the line
// breaks. In the end, an answer must show here as it does on a device that has just loaded it.

import {decideTools} from '@chat_server/state/agent';
import {chooser, seedsOr} from '@test/chance';
import {connectedServer, reconnect} from '@test/connected_server';
import {renderInApp} from '@test/render';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';
import type {ReactTestRendererNode} from 'react-test-renderer';

import {fetchPostsForChannel} from '@/actions/remote/post';
import {AGENT_POST_TYPES} from '@/constants/agent';
import {Screens} from '@/constants/screens';
import {getPostById} from '@/database/queries/post';
import {handleReconnect} from '@/managers/websocket/slots';
import {testDevice} from '@/platform/testing';
import {delay} from '@/utils/promises';

import {AgentPost} from '../post_views';
import {handleAgentsReconnect} from '../reconnect';

const STEPS = 12;
/**
 * Many of these are not on the screen at a given moment. A step that picks such a button presses
 * nothing.
 */
const BUTTONS = ['Accept all', 'Reject all', 'Accept', 'Share', 'Keep private', 'Regenerate', 'Stop Generating'];

test.each(seedsOr('1-4'))('an answer shows as on a device that has just loaded it (seed %i)', async (seed) => {
  const choose = chooser(seed);
  const signedIn = await connectedServer({
    prepare: (prepared) => {
      // Even seeds test an agent that keeps conversations, odd seeds one that does not.
      prepared.addAgent({keepsConversations: seed % 2 === 0});
      prepared.state.agentPace = 2;
    },
  });
  const {server, serverUrl, database, handled} = signedIn;
  const {state} = server;
  const channelId = choose(['channel', server.addConversation('alice', 'ai-bot').id]);
  // Serves twice: as the app's work after a reconnection, and at the end to load what the screen
  // is compared with.
  const catchUp = async () => {
    await Promise.all([handleAgentsReconnect(serverUrl), fetchPostsForChannel(serverUrl, channelId)]);
  };
  handleReconnect.fill(catchUp);
  const alice = server.as('alice');
  alice.post(channelId, `@ai-bot ${choose(['Add a task: sing', 'help', 'fail', 'report of 2 weeks'])}`);
  const {id} = state.posts.all().find(({type}) => type === AGENT_POST_TYPES.LLMBOT)!;
  await waitFor(async () => expect(await getPostById(database, id)).toBeDefined());
  const post = (await getPostById(database, id))!;
  renderInApp(<AgentPost post={post} currentUserId='user' location={Screens.CHANNEL} />, signedIn);

  for (let step = 0; step < STEPS; step++) {
    const disturbance = choose(['delayAnswer', 'loseAnswer', 'stall', undefined, undefined, undefined] as const);
    if (disturbance) {
      // The disturbance starts at once. Only the function that it returns waits 100 ms; for
      // `stall` that is the release of the held requests.
      setTimeout(server[disturbance](/plugins/, {times: 1}), 100);
    }
    const button = choose(BUTTONS);
    const [shown] = screen.queryAllByText(button);
    if (shown) {
      fireEvent.press(shown);
      if (testDevice.alerts.current()) {
        testDevice.alerts.press('Regenerate');
      }
    }
    const isLineBroken = choose([true, false, false, false, false]);
    if (isLineBroken) {
      server.dropSockets({forget: choose([true, false])});
    }
    if (choose([true, false, false, false])) {
      // Plays the other device. It is not awaited, so it can overlap with the press above, and it
      // may fall into the time when the line is down.
      alice.request('POST', `/plugins/tavrinelle-ai/post/${id}/${choose(['stop', 'regenerate'])}`);
    }
    if (isLineBroken) {
      await delay(choose([0, 20, 100]));
      await act(() => reconnect(signedIn));
    }
    await act(() => delay(choose([0, 20, 100])));
  }
  await act(() => delay(200));
  server.reset();
  const answer = state.answers.require(id);
  // However slow the machine is: until the agent says nothing more, and the screen has followed.
  let last = '';
  // Any change sets the count back, so the loop ends only after at least nine rounds of 50 ms in a
  // row without news.
  for (let quiet = 0; quiet < 10; quiet++) {
    await act(() => delay(50));
    const now = JSON.stringify([answer.turns, textsIn(screen.toJSON())]);
    // An answer that waits for a decision would look quiet without being finished, so the decision
    // is made here and the count starts again.
    if (answer.decide) {
      decideTools(answer, answer.stage, []);
      quiet = 0;
    } else if (now !== last) {
      quiet = 0;
    }
    last = now;
  }
  await act(handled);
  // Must be read before `catchUp`, which loads the posts again and could repair a screen that had
  // gone wrong.
  const live = textsIn(screen.toJSON());
  await act(catchUp);
  await act(() => delay(300));
  expect(live).toEqual(textsIn(screen.toJSON()));
});

type Drawn = ReactTestRendererNode | ReactTestRendererNode[] | null;

/**
 * Collects the texts in the order in which they are drawn and ignores styles and nesting: a view
 * with 'a' and an inner view with 'b' gives ['a', 'b']. An empty screen gives an empty list.
 */
function textsIn(drawn: Drawn): string[] {
  if (typeof drawn === 'string') {
    return [drawn];
  }
  return [Array.isArray(drawn) ? drawn : (drawn?.children ?? [])].flat().flatMap(textsIn);
}
