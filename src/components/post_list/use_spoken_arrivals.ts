import {useEffect, useRef, useState} from 'react';
import {useIntl} from 'react-intl';
import {of, switchMap} from 'rxjs';

import {useKeyboardState} from '@/components/composer/keyboard/state';
import {SECOND} from '@/constants/durations';
import {type ScreenName, Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {queryFilesForPost} from '@/database/queries/file';
import {getUserById} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {whenOpened} from '@/managers/reading';
import {announce} from '@/platform/announcer';
import {isAgentPost} from '@/plugins/agents/agent_post';
import {observeAnswers} from '@/plugins/agents/queries';
import {startDetached} from '@/utils/detached';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';
import {isPostEphemeral, isSystemMessage} from '@/utils/post';
import {isUnread, type PostListItem} from '@/utils/post_rows';
import {serverNow} from '@/utils/server_time';

import {namesOf, spokenAuthor, spokenContent} from './post/spoken_post';
import {usePostConfig} from './post_config';

const GATHERING_MS = SECOND;
const MOST_READ_OUT = 3;

const NONE: readonly PostModel[] = [];

type Options = {channelId: string; location: ScreenName; isAutotranslated: boolean};

/** Has a screen reader read out new posts in the open conversation, or only their number if there are many. */
export function useSpokenArrivals(rows: readonly PostListItem[], {channelId, location, isAutotranslated}: Options) {
  const intl = useIntl();
  const config = usePostConfig();
  const {serverUrl, database} = useServer();
  const {enabled: isOnTop} = useKeyboardState();
  // Older messages are not read out: the user finds them in the list.
  const [openedAt] = useState(() => serverNow(serverUrl));
  const arrived = useRef(new Set<string>());
  const unspoken = useRef(new Set<PostModel>());
  const timer = useLatestTimer();

  const speak = useLatestCallback(async () => {
    const news = [...unspoken.current];
    unspoken.current.clear();
    if (!isOnTop) {
      return;
    }
    if (news.length > MOST_READ_OUT) {
      const text = {id: 'post_list.arrived', defaultMessage: '{count, number} new messages'};
      announce(intl.formatMessage(text, {count: news.length}));
      return;
    }
    const reader = {intl, config, location, isAutotranslated};
    for (const post of news) {
      const author = await getUserById(database, post.userId);
      const files = namesOf(await queryFilesForPost(database, post.id).fetch());
      const content = spokenContent(post, {author, files}, reader);
      announce([spokenAuthor(post, author, reader), content].filter(Boolean).join(': '));
    }
  });

  const tell = useLatestCallback((posts: readonly PostModel[]) => {
    if (posts.length > 0 && unspoken.current.size === 0) {
      timer.start(GATHERING_MS, () => startDetached(speak(), 'Reading new messages out'));
    }
    posts.forEach((post) => unspoken.current.add(post));
  });

  // An agent answers by a reply, which a channel's list may leave out.
  const userId = config.viewer.id;
  const answers =
    useObserved(
      () =>
        location === Screens.CHANNEL
          ? whenOpened().pipe(switchMap(() => observeAnswers(database, {channelId, userId, since: openedAt})))
          : of(NONE),
      [location, database, channelId, userId, openedAt],
    ) ?? NONE;

  useEffect(() => {
    const reader = {indicateNewMessages: true, lastViewedAt: openedAt, currentUserId: userId};
    const isForEars = (post: PostModel) =>
      // `isUnread` skips what the user has written, but a post that only they see often bears their name, too.
      isPostEphemeral(post) ? post.createAt > openedAt : isUnread(post, reader) && !isSystemMessage(post);

    const posts = [...speakersIn(rows, openedAt).reverse(), ...answers];
    const news = posts.filter((post) => post.deleteAt === 0 && !arrived.current.has(post.id) && isForEars(post));
    news.forEach(({id}) => arrived.current.add(id));
    tell(news.filter((post) => post.message !== '' || !isAgentPost(post)));

    // An agent's post comes empty, and gets its text when the answer is complete.
    const listening = posts.filter(isAgentPost).map((post) => {
      let text = post.message;
      return post.onChange(() => {
        if (post.message !== text && post.message !== '') {
          tell([post]);
        }
        text = post.message;
      });
    });
    return () => listening.forEach((stop) => stop());
  }, [rows, answers, openedAt, userId, tell]);
}

/**
 * The posts that may have something to say: new ones, and those of agents. A long list has thousands of others, and
 * comes anew with each step of a scroll.
 */
function speakersIn(rows: readonly PostListItem[], openedAt: number): PostModel[] {
  return rows.flatMap((row) => {
    const post = row.type === 'post' ? row.value.currentPost : undefined;
    return post && (post.createAt > openedAt || (post.type && isAgentPost(post))) ? [post] : [];
  });
}
