/*
 * Adds numbered people, numbered rooms and rows of posts to a chat. `seedBulk` creates the people
 * first, as the rooms need their ids, then hands each room to `fill`, which writes the posts and
 * lets every member view the channel. All writing happens inside `state.clock.at`, so the times
 * follow from one computed start.
 */
import {MINUTE} from '@/constants/durations';
import type {RawChannel} from '@/types/channel';

import type {Cast} from '../cast';
import {createPost} from '../state/post';
import {addReaction} from '../state/reaction';
import type {ChatState} from '../state/state';
import {viewChannel} from '../state/unread';

export type Amounts = {users?: number; channels?: number; postsPerChannel?: number};

/** Each new channel has this many of the new users, and everybody who was there before. */
const NEW_MEMBERS_PER_CHANNEL = 8;

const MESSAGES = [
  'Sounds good to me.',
  'I looked at the **numbers** again and they hold, see [the report](https://example.com/report).',
  'Could somebody check `retryDelay` before we ship? :eyes:',
  'Three things for today:\n- finish the review\n- update the plan\n- call the customer',
  'It took longer than we hoped, mostly because the old data had to be cleaned first. The second run should be much quicker, and I will write down what we learnt.',
  '```ts\nconst total = items.reduce((sum, item) => sum + item.price, 0);\n```',
  '> Measure first\n\nAgreed.',
];

/**
 * Fills the first team. All posts lie in the past, a minute apart, and have been read; some have a reply or a reaction.
 */
export function seedBulk(
  state: ChatState,
  cast: Cast,
  {users = 0, channels = 1, postsPerChannel = 0}: Amounts,
): RawChannel[] {
  // The spare 60 minutes keep the end in the past: with 100 posts the start is 160 minutes ago,
  // the last post 60 and the final viewing 59.
  const start = Date.now() - (postsPerChannel + 60) * MINUTE;
  // Read before the newcomers are added, so it holds only those who were there before.
  const regulars = state.users.all().map(({id}) => id);
  // Numbering goes on from the channels that exist: with 3 of them, the first new one is `room-3`.
  const firstNumber = state.channels.all().length;
  const newcomers = state.clock.at(start, () =>
    Array.from({length: users}, (_, index) => {
      const number = regulars.length + index;
      return cast.addUser({username: `person${number}`, first_name: 'Person', last_name: String(number)}).id;
    }),
  );
  return Array.from({length: channels}, (_, index) => {
    // The window of newcomers moves on by 8 per room and starts over: with 20 users the offsets
    // are 0, 8, 16 and 4. At 16 the slice ends early and gives only 4 people. `Math.max` avoids a
    // remainder by 0 when no users are added.
    const offset = (index * NEW_MEMBERS_PER_CHANNEL) % Math.max(users, 1);
    const members = [...regulars, ...newcomers.slice(offset, offset + NEW_MEMBERS_PER_CHANNEL)];
    const fields = {name: `room-${firstNumber + index}`, display_name: `Room ${firstNumber + index}`, members};
    const channel = state.clock.at(start, () => cast.addChannel(fields));
    fill(state, channel, members, postsPerChannel, start);
    return channel;
  });
}

function fill(state: ChatState, channel: RawChannel, members: string[], count: number, start: number): void {
  let lastId = '';
  for (let number = 1; number <= count; number++) {
    state.clock.at(start + number * MINUTE, () => {
      // Halving the number gives two posts in a row to one author: 2 and 3 both go to member 1.
      // Post 10 answers post 9, post 30 answers 29, and so on; the post before is never a reply
      // itself, so `lastId` is a valid root.
      const post = createPost(state, {
        channel_id: channel.id,
        user_id: members[Math.floor(number / 2) % members.length],
        root_id: number % 20 === 10 ? lastId : '',
        message: `${MESSAGES[number % MESSAGES.length]}\n\nNumber ${number}`,
      });
      lastId = post.id;
      if (number % 12 === 0) {
        addReaction(state, post, members[0], '+1');
      }
    });
  }
  // Viewing comes a minute after the last post, so that no post is later than the visit.
  state.clock.at(start + (count + 1) * MINUTE, () => members.forEach((id) => viewChannel(state, channel, id)));
}
