/*
 * Holds the written talk of the sample company, as plain data in two tables: one for named
 * channels, one for private conversations. Each line has an author, an age and a text, and may
 * carry replies, reactions, a file or flags. `seedOrganisation` walks both tables, finds or
 * creates the channel for each entry and passes the lines to `play`. Files are given as functions,
 * so a PDF or picture is drawn only when `make` is called, not when the module loads. Authors and
 * reactions use the same usernames as the member lists of the organisation.
 */
import {HELP} from '../agents';
import {drawLandscape} from '../pictures/drawings';
import {writePdf, writePdfPages} from '../pictures/pdf';
import {AGENT} from './people';
import type {Line} from './script';

/**
 * Ages count in minutes before now, so an hour is 60 and a bare `ago: 95` is a little over an hour
 * and a half. Subtracting moves a line closer to the present: `28 * HOURS - 9` is 1680 - 9 = 1671,
 * nine minutes after the line at `28 * HOURS`. Each reply here has a smaller age than the line it
 * answers; keep it so, or the answer would be dated before the question.
 */
const HOURS = 60;
/**
 * A day is 24 * 60 = 1440 minutes, so `3 * DAYS - 4` is 4316. Ages have to fit the moments set in
 * `seedOrganisation`: the company is founded 90 days ago, so channel talk must be younger than
 * that, and `office-move` is archived 20 days ago, which is why its only line is 21 days old. The
 * top-level lines of a channel are sorted by age there, but replies are not, so they are written
 * here with the oldest first.
 */
const DAYS = 24 * HOURS;

/**
 * The text of the PDF that tom attaches in `mobile-app`, one entry per line, handed to `writePdf`
 * together with a title. Other texts rely on what it says: the header of that channel, tom's list
 * of open points and the customer's question in `harbour-logistics` all name Thursday as the day
 * of the release. The version 2.4 stands in the title, the file name and the message as well.
 * Whoever moves the day or the version has to change all of these together.
 */
const RELEASE_PLAN = [
  'Monday: last features merged, translations sent out.',
  'Tuesday: test pass on phones and tablets.',
  'Wednesday: fixes only. Release notes reviewed by support.',
  'Thursday: ten percent of users in the morning, everybody by evening.',
  '',
  'We stop the rollout if more than 0.5 percent of sessions crash.',
];

/**
 * Unlike the release plan, this is a list of pages, each with its own title and lines, because it
 * goes to `writePdfPages`. That call also takes a password, which linh's message tells the reader;
 * the two stand apart in `mobile-app` and must be changed together, or the reader is told one that
 * does not open the file. The numbers agree with each other: four small, four large and four old
 * phones make the twelve of the title. The link has an entry of its own, apart from the sentence
 * that leads to it.
 */
const PHONE_OFFER = [
  {
    title: 'Twelve test phones',
    lines: ['Four small ones, four large ones and four that are five years old.', 'Together 2,400 euros, by Friday.'],
  },
  {
    title: 'Conditions',
    lines: ['What breaks within a year is replaced.', 'All about it:', 'https://example.com/test-phones'],
  },
];

/** By the name of the channel. */
export const CHANNEL_TALK: Record<string, Line[]> = {
  'company-news': [
    {
      by: 'linh',
      ago: 5 * DAYS,
      text: '### Harbour Logistics has signed for three more years\nThank you to everybody in support and engineering who made them want to stay.',
      reactions: {tada: ['tom', 'jonas', 'thao']},
    },
    {by: 'linh', ago: 2 * DAYS, text: 'The next all-hands is on **Friday at 15:00**, in the big room and by video.'},
  ],
  'town-square': [
    {
      by: 'thao',
      ago: 6 * DAYS,
      text: '### Welcome to VESK :wave:\nA few things that help in the first week:\n1. Put a picture and your position in your profile\n2. Work on the app happens in ~mobile-app, lunch is decided in ~off-topic\n3. Answer in a **thread**, so that channels stay easy to read\n\nAnd ask anything. Somebody else is wondering too.',
      fields: {is_pinned: true},
      reactions: {heart: ['linh', 'sofia', 'mai'], vesk_star: ['tom']},
    },
    {
      by: 'linh',
      ago: 3 * DAYS,
      text: 'Please welcome @mai, who joins the mobile team today! She spent the last four years making maps work without a network.',
      reactions: {tada: ['tom', 'huy', 'sofia', 'priya', 'thao'], wave: ['duc', 'jonas']},
      replies: [
        {by: 'huy', ago: 3 * DAYS - 4, text: 'Chào mừng Mai! The good coffee is on the second floor.'},
        {
          by: 'mai',
          ago: 3 * DAYS - 11,
          text: 'Thank you all! Cảm ơn mọi người :blush:',
          reactions: {heart: ['linh', 'thao']},
        },
      ],
    },
    {
      by: 'tom',
      ago: 26 * HOURS,
      text: 'I asked Harbour Logistics why they stay with us. It is the offline mode: their drivers lose the signal in every second warehouse.',
      reactions: {rocket: ['linh', 'huy', 'mai'], clap: ['thao']},
    },
    {
      by: 'thao',
      ago: 95,
      isFirstUnread: true,
      text: 'The office is closed on Friday afternoon while the air conditioning is replaced. Please take your laptop home on Thursday.',
      fields: {metadata: {priority: {priority: 'important', requested_ack: true}}},
      acknowledgedBy: ['linh', 'huy', 'sofia'],
    },
    {
      by: 'huy',
      ago: 88,
      text: 'Finally. The server room was the only cool place left :sweat_smile:',
      reactions: {joy: ['priya', 'duc']},
    },
  ],
  'mobile-app': [
    {
      by: 'tom',
      ago: 2 * DAYS,
      text: 'Here is the plan for **2.4**. Shout if a date looks wrong. #release',
      file: {name: 'Release plan 2.4.pdf', make: () => writePdf('Release plan 2.4', RELEASE_PLAN)},
      fields: {is_pinned: true},
      reactions: {'+1': ['linh', 'mai', 'priya']},
    },
    {
      by: 'priya',
      ago: 28 * HOURS,
      text: 'Found one: send a message in a lift, and it sometimes shows up **twice** once the signal is back.',
      reactions: {eyes: ['huy', 'mai']},
      replies: [
        {
          by: 'mai',
          ago: 28 * HOURS - 9,
          text: 'I can reproduce it. The request gets through but the answer is lost, so we send it again.',
        },
        {
          by: 'huy',
          ago: 28 * HOURS - 15,
          text: 'The server remembers `pending_post_id`. Keep it the same on the retry and you get the first message back.',
          isSaved: true,
        },
        {
          by: 'mai',
          ago: 27 * HOURS,
          text: 'That was it. Fixed, with a test that cuts the line at just that moment.',
          reactions: {raised_hands: ['priya', 'linh']},
        },
        {
          by: 'priya',
          ago: 42,
          isFirstUnread: true,
          text: '@mai twenty rides in the lift, no doubles. People are starting to look at me strangely.',
          reactions: {joy: ['tom', 'huy']},
        },
      ],
    },
    {
      by: 'mai',
      ago: 25 * HOURS,
      text: 'Reconnecting now backs off instead of hammering the server:\n```ts\nfunction retryDelay(failures: number): number {\n  const delay = 3000 * Math.max(1, failures - 6);\n  return Math.min(delay, 5 * 60_000);\n}\n```',
      reactions: {ok_hand: ['huy']},
    },
    {
      by: 'linh',
      ago: 24 * HOURS,
      text: '> Make it work, then make it right, then make it fast\n\nGood to see us arrive at the third step.',
    },
    {
      by: 'linh',
      ago: 20 * HOURS,
      text: 'The offer for the new test phones, for our eyes only. Its password is `harbour`.',
      file: {name: 'Test phones.pdf', make: () => writePdfPages(PHONE_OFFER, 'harbour')},
    },
    {
      by: 'priya',
      ago: 3 * HOURS,
      text: 'Measured on our oldest test phone:\n\n| | 2.3 | 2.4 |\n|:--|--:|--:|\n| Cold start | 3.1 s | **1.4 s** |\n| Open a channel | 620 ms | **180 ms** |\n| Memory | 310 MB | **205 MB** |',
      reactions: {fire: ['tom', 'linh', 'sofia'], vesk_star: ['mai']},
      isSaved: true,
    },
    {
      by: 'tom',
      ago: 35,
      isFirstUnread: true,
      text: 'Still open before Thursday:\n- [x] Translations\n- [x] Store pictures\n- [ ] Test pass on tablets\n- [ ] Release notes',
    },
    {
      by: 'tom',
      ago: 34,
      text: '@mai could you take the release notes? Two or three sentences that a driver would understand.',
    },
    {by: 'sofia', ago: 12, text: 'I can help with the wording :writing_hand:'},
  ],
  design: [
    {
      by: 'sofia',
      ago: 30 * HOURS,
      text: 'A first try at the picture for the welcome screen. Too much purple?',
      file: {name: 'welcome-screen.png', make: () => drawLandscape(720, 450)},
      reactions: {heart_eyes: ['tom', 'mai'], '+1': ['linh']},
      replies: [
        {by: 'tom', ago: 29 * HOURS, text: 'Just enough. Does white text hold up on the sky?'},
        {
          by: 'sofia',
          ago: 29 * HOURS - 6,
          text: 'At the top, yes: the contrast is $\\frac{1.05}{0.21} = 5$ there, and we need 4.5.',
        },
        {by: 'linh', ago: 22 * HOURS, text: 'It looks like Hạ Long in October. Keep it.'},
      ],
    },
    {
      by: 'sofia',
      ago: 5 * HOURS,
      text: 'Reminder for new screens: nothing to tap is smaller than **44 × 44**, and colours come from the theme. The reasons are in [our guide](https://example.com/design-guide).',
    },
  ],
  releases: [
    {
      by: 'buildbot',
      ago: 27 * HOURS,
      text: '',
      fields: {
        props: {
          attachments: [
            {
              color: '#d24b4e',
              title: 'Build 418 failed',
              text: '`reconnects after a lost answer` timed out.',
              fallback: 'Build 418 failed',
            },
          ],
        },
      },
    },
    {by: 'huy', ago: 27 * HOURS - 5, text: 'Mine, sorry. ~~Flaky test~~ A real bug, and the fix is on its way.'},
    {
      by: 'buildbot',
      ago: 2 * HOURS,
      isFirstUnread: true,
      text: '',
      fields: {
        props: {
          attachments: [
            {
              color: '#3db887',
              title: 'Build 421 passed',
              text: 'Version **2.4.0-rc.2** is ready for testers.',
              fallback: 'Build 421 passed',
              fields: [
                {title: 'Tests', value: '1,284 passed', short: true},
                {title: 'Took', value: '6 min 12 s', short: true},
              ],
              actions: [
                {id: 'promote', type: 'button', name: 'Send to testers', style: 'primary'},
                {id: 'discard', type: 'button', name: 'Discard'},
              ],
            },
          ],
        },
      },
    },
  ],
  'off-topic': [
    {
      by: 'huy',
      ago: 23 * HOURS,
      text: 'Bún chả or cơm tấm today? Vote with :ramen: or :rice:',
      reactions: {ramen: ['mai', 'linh', 'duc'], rice: ['thao', 'huy']},
    },
    {
      by: 'jonas',
      ago: 21 * HOURS,
      text: 'Greetings from the north, where lunch is a cold sandwich and it is dark by three.',
    },
    {by: 'thao', ago: 21 * HOURS - 3, text: ':sob: :sandwich:'},
    {
      by: 'priya',
      ago: 4 * HOURS,
      text: 'Anybody up for badminton on Saturday morning? We have a court at eight.',
      reactions: {raised_hand: ['huy', 'duc']},
    },
  ],
  security: [
    {
      by: 'duc',
      ago: 2 * DAYS,
      text: 'The audit is back: nothing critical, two small things. Tokens must never reach a log, and sessions should end when a password changes.',
      replies: [
        {by: 'linh', ago: 2 * DAYS - 20, text: 'Good news. Both before the release, please.'},
        {by: 'duc', ago: 7 * HOURS, text: 'Both done :lock:', reactions: {pray: ['linh']}},
      ],
    },
  ],
  'book-club': [
    {by: 'thao', ago: 4 * DAYS, text: 'We meet next Wednesday. Who has made it past chapter three?'},
    {by: 'tom', ago: 4 * DAYS - 30, text: 'I have made it past the cover.', reactions: {joy: ['thao', 'priya']}},
  ],
  leadership: [{by: 'linh', ago: 3 * DAYS, text: 'Let us settle the hiring plan for next quarter on Monday.'}],
  'office-move': [
    {
      by: 'thao',
      ago: 21 * DAYS,
      text: 'The last box is unpacked. Thank you, everybody!',
      reactions: {muscle: ['huy', 'linh']},
    },
  ],
  'customer-questions': [
    {
      by: 'jonas',
      ago: 2 * DAYS,
      text: 'A customer asks how large a file may be.',
      replies: [{by: 'huy', ago: 2 * DAYS - 7, text: '50 MB, unless their administrator raises it.'}],
    },
    {
      by: 'tom',
      ago: 70,
      isFirstUnread: true,
      text: '@engineers does search find a name that is typed without its accents? Jonas is away and ticket 2291 is waiting.',
    },
  ],
  'harbour-logistics': [
    {
      by: 'amara',
      ago: 27 * HOURS,
      text: 'Our drivers are looking forward to the new version. Is Thursday still the day?',
    },
    {
      by: 'tom',
      ago: 27 * HOURS - 12,
      text: 'It is. You will be among the first to get it.',
      reactions: {'+1': ['amara']},
    },
  ],
};

/**
 * A list and not a record, as these conversations have no name to be looked up by:
 * `seedOrganisation` creates each from `people` and then plays its `lines`. Nothing sorts them on
 * the way, unlike the talk in channels, so the oldest must come first: 8 hours, then 4 and 9
 * minutes less, is 480, 476, 471. Whoever writes or reacts has to be among the `people` of the
 * entry. `isFirstUnread` is set on at most one line of a list, here and in the channels, since
 * only one line can be the first.
 */
export const PRIVATE_TALK: {people: string[]; lines: Line[]}[] = [
  {
    people: ['mai', AGENT],
    lines: [{by: AGENT, ago: 3 * DAYS, text: `Hello Mai! ${HELP}`}],
  },
  {
    people: ['mai', 'linh'],
    lines: [
      {by: 'linh', ago: 2 * DAYS, text: 'How was the first day? Do you have everything you need?'},
      {by: 'mai', ago: 2 * DAYS - 6, text: 'Very good! Only a test tablet is missing.'},
      {
        by: 'linh',
        ago: 18,
        isFirstUnread: true,
        text: 'The tablet has arrived, it is on your desk. Nice work on the double messages, by the way.',
      },
    ],
  },
  {
    people: ['mai', 'tom'],
    lines: [
      {by: 'tom', ago: 26 * HOURS, text: 'Do you have ten minutes tomorrow to walk me through the offline mode?'},
      {by: 'mai', ago: 26 * HOURS - 3, text: 'Sure. Four in the afternoon my time?'},
      {by: 'tom', ago: 26 * HOURS - 5, text: 'Perfect, I will bring the questions.', reactions: {'+1': ['mai']}},
    ],
  },
  {
    people: ['mai', 'huy'],
    lines: [
      {by: 'huy', ago: 6 * HOURS, text: 'Trưa nay đi ăn phở không?'},
      {by: 'mai', ago: 6 * HOURS - 2, text: 'Đi chứ! 12 giờ nhé :ramen:'},
    ],
  },
  {
    people: ['mai', 'sofia', 'priya'],
    lines: [
      {
        by: 'sofia',
        ago: 8 * HOURS,
        text: 'Shall the three of us go through the tablet screens together before the test pass?',
      },
      {by: 'priya', ago: 8 * HOURS - 4, text: 'Yes please. I have a list.'},
      {by: 'mai', ago: 8 * HOURS - 9, text: 'Count me in.'},
    ],
  },
];
