import {areConsecutivePosts, isPostFailed, postUserDisplayName} from './post';

type Groupable = NonNullable<Parameters<typeof areConsecutivePosts>[0]>;
const aMessage = (fields: Partial<Groupable>) => ({
  userId: 'ann',
  type: '',
  createAt: 0,
  props: null,
  metadata: null,
  ...fields,
});

test.each<[string, Partial<Groupable>, Partial<Groupable>, boolean]>([
  ['five minutes later', {createAt: 300_000}, {}, true],
  ['a moment more', {createAt: 300_001}, {}, false],
  ['by somebody else', {userId: 'bob'}, {}, false],
  ['after a system message', {}, {type: 'system_join_channel'}, false],
  ['with any mark of a webhook', {props: {from_webhook: 'false'}}, {}, false],
  ['after one made by an AI', {}, {props: {ai_generated_by: 'id', ai_generated_by_username: 'bot'}}, false],
  ['translated unlike the one before', {metadata: {translations: {zh: {state: 'ready'}}}}, {}, false],
  ['translated for others only', {metadata: {translations: {de: {state: 'ready'}}}}, {}, true],
])('whether a post %s shares the header', (_, post, previous, shares) => {
  expect(areConsecutivePosts(aMessage(post), aMessage(previous), 'zh-TW')).toBe(shares);
});

test.each([
  {pendingPostId: 'p', age: 9000, props: null, failed: false},
  {pendingPostId: 'p', age: 11_000, props: null, failed: true},
  {pendingPostId: 'p', age: 0, props: {failed: true}, failed: true},
  {pendingPostId: 'earlier', age: 11_000, props: null, failed: false},
  {pendingPostId: '', age: 0, props: {failed: true}, failed: false},
])(
  'an unsent post counts as failed when it is marked so, or has been pending for ten seconds: %j',
  ({age, failed, ...post}) => {
    expect(isPostFailed({id: 'p', updateAt: Date.now() - age, ...post})).toBe(failed);
  },
);

test.each([
  [{from_webhook: 'true', override_username: 'Builds'}, true, 'Builds'],
  [{from_webhook: 'true', override_username: 'Builds'}, false, 'Someone'],
  [{from_webhook: 'true', override_username: {}}, true, 'Someone'],
  [{override_username: 'The boss'}, true, 'Someone'],
])('a post with %j (overriding allowed: %s) stands under the name %s', (props, isAllowed, name) => {
  expect(postUserDisplayName({props}, undefined, isAllowed)).toBe(name);
});
