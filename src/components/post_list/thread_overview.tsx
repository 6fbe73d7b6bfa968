import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';
import {combineLatest} from 'rxjs';

import {savedPosts, savePost} from '@/actions/remote/preference';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeCount} from '@/database/queries/count';
import {observePost, queryPostReplies} from '@/database/queries/post';
import {observePostSaved} from '@/database/queries/saved_post';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {ROW_PADDING} from './post/frame';
import {openPostOptions} from './post/presses';

const messages = defineMessages({
  save: {id: 'mobile.post_info.save', defaultMessage: 'Save'},
  unsave: {id: 'mobile.post_info.unsave', defaultMessage: 'Unsave'},
  options: {id: 'post_info.options', defaultMessage: 'Message options'},
});

/** Between a thread's root and its replies: how many there are, and buttons for the root. */
export function ThreadOverview({rootId, testID}: {rootId: string; testID: string}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {serverUrl, database} = useServer();
  const {
    rootPost,
    isSaved: isStored = false,
    repliesCount,
  } = useObserved(() => observeThreadOverview(serverUrl, database, rootId), [serverUrl, database, rootId]) ?? {};

  const isSaved = savedPosts.useLatest(serverUrl, rootId, isStored);
  const toggleSaved = usePreventDoubleTap(() => rootPost && tellingFailure(savePost(serverUrl, rootId, !isSaved)));
  const showOptions = () =>
    rootPost && openPostOptions({sourceScreen: Screens.THREAD, postId: rootId, showAddReaction: true});

  if (!repliesCount) {
    return null;
  }
  const dimmed = dimmedColor(theme);
  return (
    <View style={styles.row} testID={testID}>
      <FormattedText
        id='thread.repliesCount'
        defaultMessage='{repliesCount, number} {repliesCount, plural, one {reply} other {replies}}'
        values={{repliesCount}}
        style={styles.count}
        testID={`${testID}.replies_count`}
      />
      <TouchFeedback
        onPress={toggleSaved}
        hitSlop={8}
        accessibilityLabel={intl.formatMessage(isSaved ? messages.unsave : messages.save)}
        testID={`${testID}.${isSaved ? 'unsave' : 'save'}.button`}
      >
        <VimbraIcon name={isSaved ? 'bookmark' : 'bookmark-outline'} color={isSaved ? theme.linkColor : dimmed} />
      </TouchFeedback>
      <TouchFeedback
        onPress={showOptions}
        hitSlop={8}
        accessibilityLabel={intl.formatMessage(messages.options)}
        testID={`${testID}.post_options.button`}
      >
        <VimbraIcon name='dots-vertical' color={dimmed} />
      </TouchFeedback>
    </View>
  );
}

export function observeThreadOverview(serverUrl: string, database: Database, rootId: string) {
  return combineLatest({
    rootPost: observePost(database, rootId),
    isSaved: observePostSaved(database, rootId, serverUrl),
    repliesCount: observeCount(queryPostReplies(database, rootId)),
  });
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    marginVertical: 12,
    paddingVertical: 10,
    paddingHorizontal: ROW_PADDING,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.1),
  },
  count: {...typography('Body', 200), flex: 1, color: dimmedColor(theme)},
}));
