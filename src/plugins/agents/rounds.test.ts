import type {ContentBlock, RawConversationTurn} from '@/types/agent';

import {buildRoundsFromTurns, deriveApprovalStageForPost} from './rounds';

const turn = (
  sequence: number,
  role: string,
  postId: string | null,
  ...content: ContentBlock[]
): RawConversationTurn => ({
  id: `turn${sequence}`,
  sequence,
  role,
  post_id: postId,
  content: content.length > 0 ? content : null,
});

const text = (words: string): ContentBlock => ({type: 'text', text: words});
const source = (url: string) => ({url, start_index: 0, end_index: 1});

const conversation = {
  user_id: 'me',
  turns: [
    {
      ...turn(
        6,
        'assistant',
        'answer',
        {type: 'text', text: 'Found ', citations: [source('a'), source('b')]},
        {type: 'text', text: 'it', citations: null},
      ),
      approval_state: 'result',
    },
    turn(1, 'user', 'question', text('Where is it?')),
    turn(2, 'assistant', 'other', text('Another answer')),
    turn(
      3,
      'assistant',
      'answer',
      {type: 'thinking', text: 'First'},
      {type: 'thinking', text: 'Then'},
      text('Let me look'),
      {type: 'tool_use', id: 'tool', name: 'search', input: {word: 'it'}, status: 'auto_approved'},
      {type: 'tool_use', id: 'odd', name: 'odd', status: 'constructor'},
    ),
    turn(4, 'tool', null, {type: 'tool_result', tool_use_id: 'tool', content: 'Here'}),
    turn(5, 'assistant', null),
  ],
};

test('The rounds of an answer are its turns in their order, with what their tools gave', () => {
  expect(buildRoundsFromTurns(conversation, 'answer')).toEqual([
    {
      id: 'turn3',
      text: 'Let me look',
      reasoning: 'First\nThen',
      annotations: [],
      toolCalls: [
        {id: 'tool', name: 'search', arguments: {word: 'it'}, result: 'Here', status: 5},
        {id: 'odd', name: 'odd', arguments: undefined, result: undefined, status: 0},
      ],
    },
    {id: 'turn5', text: '', reasoning: '', annotations: [], toolCalls: []},
    {
      id: 'turn6',
      text: 'Found it',
      reasoning: '',
      toolCalls: [],
      annotations: [
        {url: 'a', title: ''},
        {url: 'b', title: ''},
      ],
    },
  ]);
  expect(deriveApprovalStageForPost(conversation, 'answer')).toBe('result');
});

test('What is broken in a conversation takes nothing else with it', () => {
  const blocks = [
    null,
    'text',
    {type: 'text', text: {}, citations: [null, {url: 5}]},
    {type: 'tool_use', name: 5},
    text('Yes'),
  ];
  const turns = [null, 5, {...turn(1, 'assistant', 'answer'), content: blocks}] as RawConversationTurn[];
  expect(buildRoundsFromTurns({user_id: 'me', turns}, 'answer')).toMatchObject([
    {text: 'Yes', annotations: [{url: '', title: ''}], toolCalls: [{id: '', name: '', status: 0}]},
  ]);
});

test.each(['question', 'unknown'])('The post "%s" has no answer of its own', (postId) => {
  expect(buildRoundsFromTurns(conversation, postId)).toEqual([]);
  expect(deriveApprovalStageForPost(conversation, postId)).toBe('done');
  expect(buildRoundsFromTurns({user_id: 'me', turns: null}, postId)).toEqual([]);
});
