import {getCallPropsFromPost} from './call_post';
import {sortSessions} from './sessions';
import type {CallSession} from './state';

test('a shared screen comes first, then raised hands, then open microphones, then names', () => {
  const sessions = [
    ['zoe', {muted: true}],
    ['ann', {muted: true}],
    ['yan', {muted: false}],
    ['late', {raisedHand: 9, muted: false}],
    ['ben', {raisedHand: 5, muted: true}],
    ['abe', {raisedHand: 5, muted: true}],
    ['cat', {raisedHand: 5, muted: false}],
    ['screen', {muted: true}],
  ] as const;
  const byId = Object.fromEntries(
    sessions.map(([name, fields]) => [
      name,
      {userId: name, sessionId: name, raisedHand: 0, ...fields, userModel: {username: name}} as unknown as CallSession,
    ]),
  );
  const sorted = sortSessions('en', byId, 'screen').map(({userId}) => userId);
  expect(sorted).toEqual(['screen', 'abe', 'ben', 'cat', 'late', 'yan', 'ann', 'zoe']);
});

test('a message about a call that carries anything else counts as empty', () => {
  const job = {file_id: 'file', post_id: 'post'};
  const props = {
    title: 7,
    start_at: 5,
    end_at: '6',
    recordings: {a: job},
    transcriptions: {a: job, b: 1},
    participants: ['a', 1],
  };
  expect(getCallPropsFromPost({props})).toEqual({
    title: '',
    start_at: 5,
    end_at: 0,
    recordings: {a: job},
    transcriptions: {},
    participants: [],
  });
});
