import {isExpiredBoRPost, isUnrevealedBoRPost} from './burn_on_read';

const [past, future] = [1000, Date.now() + 3_600_000];

test.each([
  {post: {props: {expire_at: future}, metadata: null}, unrevealed: true, expired: false},
  {post: {metadata: {expire_at: future}}, unrevealed: false, expired: false},
  {post: {metadata: {expire_at: past}}, unrevealed: false, expired: true},
  {post: {props: {expire_at: String(past)}}, unrevealed: true, expired: true},
  {post: {props: {expire_at: 0}}, unrevealed: true, expired: false},
  {post: {type: '', props: {expire_at: past}}, unrevealed: false, expired: false},
])('a post with $post is unrevealed: $unrevealed, expired: $expired', ({post, unrevealed, expired}) => {
  expect(isUnrevealedBoRPost({type: 'burn_on_read', ...post})).toBe(unrevealed);
  expect(isExpiredBoRPost({type: 'burn_on_read', ...post}, Date.now())).toBe(expired);
});
