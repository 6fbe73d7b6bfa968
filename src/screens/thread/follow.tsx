import {StyleSheet} from 'react-native';

import {followedThreads, updateThreadFollowing} from '@/actions/remote/thread';
import {FormattedText} from '@/components/formatted_text';
import {PressableOpacity} from '@/components/press/pressable_opacity';
import {useObserved} from '@/database/hooks';
import {observeTeamIdByThreadId, observeThreadById} from '@/database/queries/thread';
import {useServer} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

export function ThreadFollow({threadId}: {threadId: string}) {
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const teamId = useObserved(() => observeTeamIdByThreadId(database, threadId), [database, threadId]) ?? '';
  const stored = useObserved(() => observeThreadById(database, threadId), [database, threadId])?.isFollowing;
  const isFollowing = followedThreads.useLatest(serverUrl, threadId, stored ?? false);
  const toggle = usePreventDoubleTap(() =>
    tellingFailure(updateThreadFollowing(serverUrl, teamId, threadId, !isFollowing)),
  );
  return (
    <PressableOpacity
      onPress={toggle}
      hitSlop={8}
      style={[styles.button, isFollowing ? styles.filled : styles.outlined]}
      testID={isFollowing ? 'thread.following_thread.button' : 'thread.follow_thread.button'}
    >
      {isFollowing ? (
        <FormattedText id='threads.following' defaultMessage='Following' style={styles.label} />
      ) : (
        <FormattedText id='threads.follow' defaultMessage='Follow' style={styles.label} />
      )}
    </PressableOpacity>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  button: {paddingVertical: 5, paddingHorizontal: 10, borderRadius: 4},
  filled: {backgroundColor: changeOpacity(theme.sidebarHeaderTextColor, 0.24)},
  outlined: {borderWidth: StyleSheet.hairlineWidth, borderColor: theme.sidebarHeaderTextColor, opacity: 0.72},
  label: {...typography('Body', 75, 'SemiBold'), color: theme.sidebarHeaderTextColor},
}));
