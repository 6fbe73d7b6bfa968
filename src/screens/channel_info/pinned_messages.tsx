import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {fetchPinnedPosts} from '@/actions/remote/post';
import {PinIllustration} from '@/components/illustrations/gathered_posts';
import {GatheredPosts} from '@/components/post_list/gathered_posts';
import {PostConfigProvider} from '@/components/post_list/post_config';
import {LonePost} from '@/components/post_list/post_with_channel_info';
import {EmptyView} from '@/components/states/empty_view';
import {Screens} from '@/constants/screens';
import {LIST_COLUMN} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observePinnedPostsInChannel} from '@/database/queries/post';
import {useServer} from '@/database/server_context';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';

export function PinnedMessages({channelId}: {channelId: string}) {
  const {serverUrl, database} = useServer();
  const posts = useObserved(() => observePinnedPostsInChannel(database, channelId), [database, channelId]);
  const fetching = useFetchOnOpen(() => fetchPinnedPosts(serverUrl, channelId));
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='pinned_messages.screen'>
      <PostConfigProvider>
        <GatheredPosts
          posts={posts}
          location={Screens.PINNED_MESSAGES}
          renderPost={(post) => <LonePost post={post} location={Screens.PINNED_MESSAGES} skipSavedPostsHighlight />}
          fetching={fetching}
          empty={<NoPinnedMessages />}
        />
      </PostConfigProvider>
    </SafeAreaView>
  );
}

function NoPinnedMessages() {
  const intl = useIntl();
  return (
    <EmptyView
      drawing={<PinIllustration />}
      title={intl.formatMessage({id: 'pinned_messages.empty.title', defaultMessage: 'No pinned messages yet'})}
      text={intl.formatMessage({
        id: 'pinned_messages.empty.paragraph',
        defaultMessage:
          'To pin important messages, long-press on a message and choose Pin To Channel. Pinned messages will be visible to everyone in this channel.',
      })}
    />
  );
}

const styles = StyleSheet.create({screen: LIST_COLUMN});
