/*
 * Holds the people of the seeded organisation as plain data, with the names of its two agents and
 * of the newcomer as constants. The other seed files refer to people by username strings, such as
 * 'tom' as the owner of a run, so a changed username has to be changed in the conversations and
 * run plans too.
 */
import type {UserCustomStatus} from '@/types/user';

import type {NewUser} from '../state/user';

/**
 * Makes `username` required, because conversations and run plans find a person by it. `zone` and
 * `customStatus` may be left out, as they are for 'mai'.
 */
type Person = NewUser & {username: string; zone?: string; customStatus?: UserCustomStatus};

/** The agent that everybody can ask. */
export const AGENT = 'ai-bot';

/**
 * Neither this name nor AGENT has an entry in PEOPLE, so a loop over that array does not reach the
 * agents.
 */
export const SECOND_AGENT = 'scribe';

/**
 * The organisation is set up for trying the app as this person: the unread marks, mentions and saved posts are hers.
 */
export const NEWCOMER = 'mai';

/**
 * Entries give only what differs from person to person. Several roles go into one string with a
 * space between them, as for 'linh', while 'amara' has the guest role alone.
 */
export const PEOPLE: Person[] = [
  {username: NEWCOMER, first_name: 'Mai', last_name: 'Nguyễn', position: 'Mobile engineer'},
  {
    username: 'tom',
    first_name: 'Tom',
    last_name: 'Whitfield',
    position: 'Product manager',
    zone: 'Europe/London',
    status: 'online',
  },
  {
    username: 'linh',
    first_name: 'Linh',
    last_name: 'Trần',
    position: 'Head of engineering',
    roles: 'system_user system_admin',
    status: 'online',
  },
  {
    username: 'duc',
    first_name: 'Đức',
    last_name: 'Phạm',
    position: 'Security engineer',
    mfaCode: '123456',
    status: 'dnd',
    customStatus: {emoji: 'headphones', text: 'Heads down'},
  },
  {
    username: 'sofia',
    first_name: 'Sofia',
    last_name: 'Marchetti',
    position: 'Designer',
    zone: 'Europe/Rome',
    status: 'online',
    customStatus: {emoji: 'art', text: 'Sketching'},
  },
  {
    username: 'huy',
    first_name: 'Quang Huy',
    last_name: 'Lê',
    nickname: 'Huy',
    position: 'Backend engineer',
    status: 'online',
  },
  {
    username: 'priya',
    first_name: 'Priya',
    last_name: 'Raman',
    position: 'Quality engineer',
    zone: 'Asia/Kolkata',
    status: 'away',
  },
  {
    username: 'thao',
    first_name: 'Thảo',
    last_name: 'Võ',
    position: 'People and office',
    locale: 'vi',
    status: 'online',
  },
  {
    username: 'jonas',
    first_name: 'Jonas',
    last_name: 'Lindqvist',
    position: 'Customer support',
    zone: 'Europe/Stockholm',
    customStatus: {emoji: 'palm_tree', text: 'Back on Monday'},
  },
  {
    username: 'amara',
    first_name: 'Amara',
    last_name: 'Okafor',
    position: 'Guest from Harbour Logistics',
    zone: 'Africa/Lagos',
    roles: 'system_guest',
    signsInByLink: true,
  },
  {
    username: 'buildbot',
    first_name: 'Build Bot',
    is_bot: true,
    bot_description: 'Reports on every build.',
    status: 'online',
  },
];
