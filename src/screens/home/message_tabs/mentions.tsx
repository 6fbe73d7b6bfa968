import {useIntl} from 'react-intl';
import {switchMap} from 'rxjs';

import {fetchRecentMentions} from '@/actions/remote/search';
import {MentionIcon} from '@/components/illustrations/gathered_posts';
import {EmptyView} from '@/components/states/empty_view';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {queryPostsById} from '@/database/queries/post';
import {observeRecentMentions} from '@/database/queries/system';
import {useServer} from '@/database/server_context';

import {TabPostList} from './tab_post_list';

export function MentionsTab() {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const posts = useObserved(
    () => observeRecentMentions(database).pipe(switchMap((ids) => queryPostsById(database, ids, 'desc').observe())),
    [database],
  );
  return (
    <TabPostList
      tab={Screens.MENTIONS}
      title={intl.formatMessage({id: 'screen.mentions.title', defaultMessage: 'Recent Mentions'})}
      subtitle={intl.formatMessage({
        id: 'screen.mentions.subtitle',
        defaultMessage: "Messages you've been mentioned in",
      })}
      posts={posts}
      load={() => fetchRecentMentions(serverUrl)}

      empty={
        <EmptyView
          drawing={<MentionIcon />}
          title={intl.formatMessage({id: 'mentions.empty.title', defaultMessage: 'No Mentions yet'})}
          text={intl.formatMessage({
            id: 'mentions.empty.paragraph',
            defaultMessage: "You'll see messages here when someone mentions you or uses terms you're monitoring.",
          })}
        />
      }
    />
  );
}
