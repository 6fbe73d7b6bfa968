import {memo} from 'react';
import {useIntl} from 'react-intl';
import {View} from 'react-native';

import {SwipeRow} from '@/components/swipe_row';
import {DRAFT_TYPE_DRAFT, DRAFT_TYPE_SCHEDULED} from '@/constants/draft';
import {Screens} from '@/constants/screens';
import {useObserved, useRecord} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {startDetached} from '@/utils/detached';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {DraftAndScheduledPostContainer} from './row_content';
import {DraftAndScheduledPostHeader} from './row_header';
import {deleteAfterAsking, errorCodeOf, isScheduledPostModel, openPlaceOf, type Unsent} from './unsent';

type Props = {post: Unsent; isSwiped: boolean; setSwipedId: (id: string | undefined) => void};

export const DraftAndScheduledPost = memo(function DraftAndScheduledPost({post, isSwiped, setSwipedId}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const server = useServer();
  const {serverUrl, database} = server;
  const {id, channelId} = useRecord(post);
  const channel = useObserved(() => observeChannel(database, channelId), [database, channelId]);
  const draftType = isScheduledPostModel(post) ? DRAFT_TYPE_SCHEDULED : DRAFT_TYPE_DRAFT;
  const [open] = useOneAtATime(() => openPlaceOf(intl, server, post));
  const openOptions = () => navigateToScreen(Screens.DRAFT_SCHEDULED_POST_OPTIONS, {draftId: id, draftType});
  if (!channel) {
    return null;
  }

  const deletion = {
    icon: 'trash-can-outline',
    text: intl.formatMessage({id: 'scheduled_post.options.delete.title', defaultMessage: 'Delete'}),
    color: theme.dndIndicator,
    onPress() {
      setSwipedId(undefined);
      startDetached(deleteAfterAsking(intl, serverUrl, post), 'Deleting an unsent message');
    },
  } as const;
  return (
    <View style={errorCodeOf(post) !== '' && styles.failed}>
      <SwipeRow
        name={channel.displayName}
        role='group'
        actions={[deletion]}
        isOpen={isSwiped}
        onOpenChange={(isOpen) => setSwipedId(isOpen ? id : undefined)}
        onPress={open}
        onOptions={openOptions}
        style={styles.row}
        testID={`${draftType}_post`}
      >
        <DraftAndScheduledPostHeader post={post} channel={channel} />
        <DraftAndScheduledPostContainer post={post} />
      </SwipeRow>
    </View>
  );
});

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {paddingVertical: 16, paddingLeft: 20},
  failed: {borderLeftWidth: 1, borderColor: theme.errorTextColor},
}));
