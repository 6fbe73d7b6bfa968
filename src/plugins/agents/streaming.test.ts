import {act, renderHook} from '@testing-library/react-native';

import {ToolCallStatus} from '@/constants/agent';
import type {AgentPostUpdate} from '@/types/agent';
import {forgetServer} from '@/utils/server_memory';

import {streamingStore, useStreamingState} from './streaming';

const URL = 'https://chat.example.com';
const {Pending, Accepted, Success} = ToolCallStatus;

afterEach(() => {
  jest.useRealTimers();
  forgetServer(URL);
});

function send(...updates: Omit<AgentPostUpdate, 'post_id'>[]) {
  updates.forEach((update) => streamingStore.handleWebSocketMessage(URL, {post_id: 'post', ...update}));
  return streamingStore.getStreamingState(URL, 'post');
}

function tools(statuses: Record<string, number>): Omit<AgentPostUpdate, 'post_id'> {
  const calls = Object.entries(statuses).map(([id, status]) => ({id, name: id, status}));
  return {control: 'tool_call', tool_call: JSON.stringify(calls)};
}

test('An answer begins, grows by its whole text and ends with it', () => {
  expect(send({control: 'start'})).toMatchObject({generating: true, precontent: true});
  expect(send({next: 'One'}, {next: 'One two'})).toMatchObject({message: 'One two', precontent: false});
  // After a reconnection the beginning may be told again.
  expect(send({control: 'start'})).toMatchObject({message: 'One two', generating: true, precontent: false});
  expect(send({control: 'end'})).toMatchObject({message: 'One two', generating: false});
  // Text that arrives just after the end is ignored. Otherwise the agent would seem to write for ever.
  expect(send({next: 'One'})).toMatchObject({message: 'One two', generating: false});
  expect(send({control: 'start'}, {next: 'One'})).toMatchObject({message: 'One', generating: true});
});

test('Reasoning shows as such until the text comes', () => {
  const thinking = {reasoning: 'Hm', isReasoningLoading: true, generating: false};
  expect(send({control: 'start'}, {control: 'reasoning_summary', reasoning: 'Hm'})).toMatchObject(thinking);
  const working = {reasoning: 'Hm', isReasoningLoading: false, generating: true};
  expect(send({control: 'reasoning_summary_done'})).toMatchObject(working);
  expect(send({next: 'So'})).toMatchObject({reasoning: 'Hm', message: 'So', generating: true});
});

test('A round ends once all of its tools have, and a late word about them opens no other', () => {
  expect(send({next: 'May I?'}, tools({a: Pending}), tools({b: Accepted}), tools({a: Success}))).toMatchObject({
    message: 'May I?',
    toolCalls: [{id: 'a', status: Success}, {id: 'b'}],
    rounds: [],
  });
  const closed = {text: 'May I?', toolCalls: [{id: 'a'}, {id: 'b', status: Success}]};
  const after = {message: '', toolCalls: [], generating: true, rounds: [closed]};
  expect(send(tools({b: Success}))).toMatchObject(after);
  expect(send(tools({a: Success, b: Success}))).toMatchObject(after);
  expect(send({next: 'Done'}, tools({c: Success}))?.rounds.map(({id}) => id)).toEqual(['live-0', 'live-1']);
});

test('A stopped agent is not heard until it begins anew', () => {
  send({next: 'One'});
  streamingStore.markStopped(URL, 'post');
  expect(send({next: 'One two'}, tools({a: Pending}))).toMatchObject({
    message: 'One',
    toolCalls: [],
    generating: false,
  });
  expect(send({control: 'start'}, {next: 'Anew'})).toMatchObject({message: 'Anew', generating: true});
  expect(send({control: 'continue'}, {control: 'continue'})).toMatchObject({message: '', continueSeq: 2});
});

test('Words show at a limited pace, but that an agent goes on shows at once', () => {
  jest.useFakeTimers();
  const {result} = renderHook(() => useStreamingState(URL, 'post'));
  act(() => void send({control: 'start'}));
  expect(result.current).toMatchObject({generating: true});
  act(() => void send({next: 'May I?'}));
  expect(result.current).toMatchObject({message: ''});
  act(() => void send({control: 'end'}));
  act(() => jest.runAllTimers());
  expect(result.current).toMatchObject({message: 'May I?', generating: false});
  act(() => {
    streamingStore.removePost(URL, 'post');
    send({control: 'continue'});
  });
  expect(result.current).toMatchObject({continueSeq: 1, generating: true});
});

test.each<Omit<AgentPostUpdate, 'post_id'>>([
  {},
  {control: 'end'},
  {next: {} as string},
  {control: 'reasoning_summary_done'},
  {control: 'tool_call', tool_call: '{"id": "a"}'},
  {control: 'tool_call', tool_call: '[{"id": "a"'},
  {control: 'annotations', annotations: 'null'},
])('%j changes nothing', (update) => {
  expect(send(update)).toBeUndefined();
  send({next: 'One'}, {control: 'end'});
  expect(send(update)).toEqual(send());
});

test('Of a list with broken entries, the others count', () => {
  const list = [null, 7, {name: 'no id'}, {id: 'a', name: null, arguments: null, result: 5, status: 'x'}];
  const read = {id: 'a', name: '', arguments: undefined, result: undefined, status: Pending};
  expect(send({control: 'tool_call', tool_call: JSON.stringify(list)})?.toolCalls).toEqual([read]);
});
