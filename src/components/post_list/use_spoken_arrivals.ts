import {useEffect, useRef} from 'react';
import {useIntl} from 'react-intl';

import {useKeyboardState} from '@/components/composer/keyboard/state';
import {SECOND} from '@/constants/durations';
import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {queryFilesForPost} from '@/database/queries/file';
import {getUserById} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {announce} from '@/platform/announcer';
import {startDetached} from '@/utils/detached';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {isPostEphemeral, isSystemMessage} from '@/utils/post';
import {isUnread} from '@/utils/post_rows';
import {serverNow} from '@/utils/server_time';

import {namesOf, spokenAuthor, spokenContent} from './post/spoken_post';
import {usePostConfig} from './post_config';

const GATHERING_MS = SECOND;
const MOST_READ_OUT = 3;

type Options = {location: ScreenName; isAutotranslated: boolean};

/** Has a screen reader read out new posts in the open conversation, or only their number if there are many. */
export function useSpokenArrivals(posts: readonly PostModel[], {location, isAutotranslated}: Options) {
  const intl = useIntl();
  const config = usePostConfig();
  const {serverUrl, database} = useServer();
  const {enabled: isOnTop} = useKeyboardState();
  const heardUntil = useRef<number>(undefined);
  const arrived = useRef<PostModel[]>([]);

  const speak = useLatestCallback(async () => {
    const news = arrived.current.splice(0);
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

  useEffect(() => {
    // Older messages are not read out: the user finds them in the list.
    const lastViewedAt = (heardUntil.current ??= serverNow(serverUrl));
    const reader = {indicateNewMessages: true, lastViewedAt, currentUserId: config.viewer.id};
    const news = posts.filter((post) => isUnread(post, reader) && isForEars(post)).reverse();
    if (news.length > 0) {
      heardUntil.current = news[news.length - 1].createAt;
      if (arrived.current.length === 0) {
        setTimeout(() => startDetached(speak(), 'Reading new messages out'), GATHERING_MS);
      }
      arrived.current.push(...news);
    }
  }, [posts, serverUrl, config.viewer.id, speak]);
}

function isForEars(post: PostModel): boolean {
  return post.deleteAt === 0 && (isPostEphemeral(post) || !isSystemMessage(post));
}
