import {useIntl} from 'react-intl';
import {switchMap} from 'rxjs';

import {fetchSavedPosts} from '@/actions/remote/post';
import {SavedPostsIcon} from '@/components/illustrations/gathered_posts';
import {EmptyView} from '@/components/states/empty_view';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {queryPostsById} from '@/database/queries/post';
import {observeSavedPostsByIds} from '@/database/queries/saved_post';
import {useServer} from '@/database/server_context';

import {TabPostList} from './tab_post_list';

export function SavedMessagesTab() {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const posts = useObserved(
    () =>
      observeSavedPostsByIds(database).pipe(switchMap((ids) => queryPostsById(database, [...ids], 'desc').observe())),
    [database],
  );
  return (
    <TabPostList
      tab={Screens.SAVED_MESSAGES}
      title={intl.formatMessage({id: 'screen.saved_messages.title', defaultMessage: 'Saved Messages'})}
      subtitle={intl.formatMessage({
        id: 'screen.saved_messages.subtitle',
        defaultMessage: "All messages you've saved for follow up",
      })}
      posts={posts}
      load={() => fetchSavedPosts(serverUrl)}
      skipSavedPostsHighlight
      empty={
        <EmptyView
          drawing={<SavedPostsIcon />}
          title={intl.formatMessage({id: 'saved_messages.empty.title', defaultMessage: 'No saved messages yet'})}
          text={intl.formatMessage({
            id: 'saved_messages.empty.paragraph',
            defaultMessage:
              'To save something for later, long-press on a message and choose Save from the menu. Saved messages are only visible to you.',
          })}
        />
      }
    />
  );
}
