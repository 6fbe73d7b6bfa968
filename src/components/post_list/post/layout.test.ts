import {layoutOf} from './layout';

const first = {id: 'first', rootId: '', createAt: 0, type: '', userId: 'bob', props: null, metadata: null};
const urgent = {metadata: {priority: {priority: 'urgent' as const}}};
const reply = {rootId: 'first'};

test.each([
  {name: 'within five minutes', post: {createAt: 300_000}, isGrouped: true},
  {name: 'later', post: {createAt: 300_001}, isGrouped: false},
  {name: 'of a bot', around: {isFromBot: true}, isGrouped: false},
  {name: 'after one that burns', previous: {type: 'burn_on_read'}, isGrouped: false},
  {name: 'that burns on reading', post: {type: 'burn_on_read'}, isGrouped: false},
  {name: 'with a priority', post: urgent, isGrouped: false},
  {name: 'with an unknown priority', post: {metadata: JSON.parse('{"priority": {"priority": {}}}')}, isGrouped: true},
  {name: 'with replies of its own', around: {hasReplies: true}, isGrouped: false},
  {name: 'after a reply', previous: {rootId: 'older'}, isGrouped: false},
  {name: 'that answers the one before', post: reply, around: {hasReplies: true}, isGrouped: true},
  {name: 'that answers another', post: {rootId: 'older'}, around: {hasReplies: true}, isGrouped: false},
  {name: 'whose thread is not loaded', post: reply, isGrouped: false},
  {
    name: 'that is an urgent reply in its thread',
    post: {...reply, ...urgent},
    around: {hasReplies: true, location: 'thread' as const},
    isGrouped: true,
  },
])('a second post $name is grouped: $isGrouped', ({post, previous, around, isGrouped}) => {
  const layout = layoutOf(
    {...first, id: 'second', ...post},
    {
      previousPost: {...first, ...previous},
      location: 'channel',
      locale: 'en',
      isFromBot: false,
      hasReplies: false,
      isPostPriorityEnabled: true,
      ...around,
    },
  );
  expect(layout.isGrouped).toBe(isGrouped);
});
