import {PortalHost} from '@gorhom/portal';
import {memo} from 'react';
import {StyleSheet, View} from 'react-native';

import {ComposerRoom} from '@/components/composer/draft_input';
import {KeyboardAwarePostDraftContainer} from '@/components/composer/keyboard/container';
import {KeyboardStateProvider} from '@/components/composer/keyboard/provider';
import {ScheduledPostIndicator} from '@/components/composer/notices/scheduled_post_indicator';
import {PostDraft} from '@/components/composer/post_draft';
import {Screens} from '@/constants/screens';
import {BOTTOM_TAB_HEIGHT} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {useServer} from '@/database/server_context';
import {JoinCallBanner} from '@/plugins/calls/bars/join_call_banner';
import {useFramesShown} from '@/utils/hooks/use_frames_shown';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';

import {ChannelPostList} from './post_list';
import {openStoredPosts} from './stored_posts';

type Props = {channelId: string; containerHeight: number; isTabletView: boolean; enabled: boolean};

const COMPOSER_ID = 'channel.post_draft';
const SUGGESTIONS_HOST = 'channel_autocomplete';

/** Mounted only after the header has been drawn, because the content takes long to draw. */
export const ChannelContent = memo(function ChannelContent(props: Props) {
  const hasHeaderShown = useFramesShown() > 0;
  return hasHeaderShown ? <Content {...props} /> : <ContentRoom />;
});

/** Stands in for the content. It belongs to no channel, so it can stay while one channel makes way for another. */
export function ContentRoom() {
  return (
    <View style={styles.room}>
      <ComposerRoom />
    </View>
  );
}

function Content({channelId, containerHeight, isTabletView, enabled}: Props) {
  const marginTop = useDefaultHeaderHeight();
  return (
    <KeyboardStateProvider tabBarHeight={isTabletView ? BOTTOM_TAB_HEIGHT : 0} enabled={enabled}>
      <KeyboardAwarePostDraftContainer
        textInputNativeID={`${COMPOSER_ID}.post.input`}
        containerStyle={{marginTop}}
        renderList={() => (
          <>
            <JoinCallBanner channelId={channelId} />
            <ChannelPostList channelId={channelId} />
          </>
        )}
      >
        <ScheduledPosts channelId={channelId} />
        <PostDraft
          channelId={channelId}
          containerHeight={containerHeight}
          isChannelScreen
          canShowPostPriority
          location={Screens.CHANNEL}
          portalName={SUGGESTIONS_HOST}
          testID={COMPOSER_ID}
        />
      </KeyboardAwarePostDraftContainer>
      <PortalHost name={SUGGESTIONS_HOST} />
    </KeyboardStateProvider>
  );
}

function ScheduledPosts({channelId}: {channelId: string}) {
  const {database} = useServer();
  const count = useObserved(() => openStoredPosts(database, channelId).scheduledCount$, [database, channelId]);
  return count ? <ScheduledPostIndicator scheduledPostCount={count} /> : null;
}

const styles = StyleSheet.create({room: {flex: 1, justifyContent: 'flex-end'}});
