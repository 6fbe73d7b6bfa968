import {PortalHost} from '@gorhom/portal';
import {useId} from 'react';

import {ChannelBanner} from '@/components/channel_banner/channel_banner';
import {observeChannelBannerIncluded} from '@/components/channel_banner/rule';
import {KeyboardAwarePostDraftContainer} from '@/components/composer/keyboard/container';
import {KeyboardStateProvider} from '@/components/composer/keyboard/provider';
import {ScheduledPostIndicator} from '@/components/composer/notices/scheduled_post_indicator';
import {PostDraft} from '@/components/composer/post_draft';
import {ThreadPostList} from '@/components/thread/post_list';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeScheduledPostCountForThread} from '@/database/queries/scheduled_post';
import {useServer} from '@/database/server_context';
import {JoinCallBanner} from '@/plugins/calls/bars/join_call_banner';

type Props = {rootPost: PostModel; containerHeight: number; enabled: boolean};

const COMPOSER_ID = 'thread.post_draft';

export function ThreadContent({rootPost, containerHeight, enabled}: Props) {
  const {database} = useServer();
  const {id: rootId, channelId} = rootPost;
  // Another thread can lie above this one, and a shared name would show the suggestions in both.
  const suggestionsHost = useId();
  const hasBanner = useObserved(() => observeChannelBannerIncluded(database, channelId), [database, channelId]);
  const scheduledCount = useObserved(() => observeScheduledPostCountForThread(database, rootId), [database, rootId]);
  return (
    <KeyboardStateProvider enabled={enabled}>
      <KeyboardAwarePostDraftContainer
        textInputNativeID={`${COMPOSER_ID}.post.input`}
        renderList={() => (
          <>
            {hasBanner && <ChannelBanner channelId={channelId} isTopItem skipHeaderOffset />}
            <JoinCallBanner channelId={channelId} />
            <ThreadPostList rootPost={rootPost} />
          </>
        )}
      >
        {scheduledCount ? <ScheduledPostIndicator scheduledPostCount={scheduledCount} isThread /> : null}
        <PostDraft
          channelId={channelId}
          rootId={rootId}
          containerHeight={containerHeight}
          isChannelScreen={false}
          location={Screens.THREAD}
          portalName={suggestionsHost}
          testID={COMPOSER_ID}
        />
      </KeyboardAwarePostDraftContainer>
      <PortalHost name={suggestionsHost} />
    </KeyboardStateProvider>
  );
}
