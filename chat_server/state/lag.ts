import type {ReceivedRequest} from '../http/request';
import type {ChatState} from './state';

/** What changes while people write and read. Requests for anything else are answered from the state itself. */
const COPIED = [
  'users',
  'preferences',
  'teams',
  'teamMembers',
  'channels',
  'channelMembers',
  'categories',
  'bookmarks',
  'posts',
  'postsInChannel',
  'repliesInThread',
  'mentions',
  'reactions',
  'acknowledgements',
  'threadMembers',
  'scheduledPosts',
] as const satisfies (keyof ChatState)[];

const DELETABLE = ['posts', 'scheduledPosts', 'bookmarks'] as const;

type Copy = Pick<ChatState, (typeof COPIED)[number]>;

const COPIES = 4;
const READING_POST = /\/(group_channels|ids|search|usernames)$/;

/** Reads can be answered from an older copy of the state, as by a server whose databases learn of a change later. */
export function createLag(state: ChatState) {
  let copies: Copy[] = [];
  let timer: ReturnType<typeof setInterval> | undefined;

  /** Until the next call, reads tell what was true up to so many milliseconds ago. Events and changes do not wait. */
  function lag(ms: number): void {
    clearInterval(timer);
    copies = ms > 0 ? [copyOf(state)] : [];
    // A test that moves the clock moves this timer, too.
    timer = ms > 0 ? setInterval(() => (copies = [...copies, copyOf(state)].slice(-COPIES)), ms / COPIES) : undefined;
  }

  /** What the request is answered from. What the copy lacks cannot be deleted yet. */
  function stateFor({method, path}: ReceivedRequest): ChatState {
    const [copy = state] = copies;
    const isTooNew =
      method === 'DELETE' &&
      DELETABLE.some((kind) => path.split('/').some((id) => state[kind].get(id) && !copy[kind].get(id)));
    return method === 'GET' || READING_POST.test(path) || isTooNew ? {...state, ...copy} : state;
  }

  return {lag, stateFor};
}

function copyOf(state: ChatState): Copy {
  const copy = structuredClone(Object.fromEntries(COPIED.map((key) => [key, state[key]]))) as Copy;
  COPIED.forEach((key) => Object.setPrototypeOf(copy[key], Object.getPrototypeOf(state[key])));
  return copy;
}
