import {memo} from 'react';
import {StyleSheet, Text, View} from 'react-native';
import {of, switchMap} from 'rxjs';

import {switchToChannelById} from '@/actions/remote/channel_switch';
import {deletions} from '@/actions/remote/post_change';
import {savedPosts} from '@/actions/remote/preference';
import {PressArea} from '@/components/press/press_area';
import {useObserved, useObservedAll} from '@/database/hooks';
import {observeChannel, observeIsChannelAutotranslated} from '@/database/queries/channel';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observePostSaved} from '@/database/queries/saved_post';
import {observeTeam} from '@/database/queries/team';
import {useServer} from '@/database/server_context';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {select} from '@/utils/select';

import {ROW_PADDING} from './post/frame';
import {Post, type PostProps} from './post/post';

type LonePostProps = Pick<PostProps, 'post' | 'location' | 'searchPatterns' | 'testID'> & {
  skipSavedPostsHighlight?: boolean;
};

/** A post in a list that gathers from many channels, under the names of its channel and team. */
export const PostWithChannelInfo = memo(function PostWithChannelInfo(props: LonePostProps) {
  return (
    <View style={getStyles(useTheme()).row}>
      <ChannelInfo channelId={props.post.channelId} />
      <LonePost {...props} />
    </View>
  );
});

/** A post outside its conversation: no neighbours, no reactions, no way to reply. */
export function LonePost({skipSavedPostsHighlight = false, ...props}: LonePostProps) {
  const {serverUrl, database} = useServer();
  const {id, channelId} = props.post;
  const state = useObservedAll(
    () => ({
      isCRTEnabled: observeIsCRTEnabled(database),
      isChannelAutotranslated: observeIsChannelAutotranslated(database, channelId),
      isSaved: skipSavedPostsHighlight ? of(false) : observePostSaved(database, id),
    }),
    [database, id, channelId, skipSavedPostsHighlight],
  );
  const isSaved = savedPosts.useLatest(serverUrl, id, state?.isSaved ?? false);
  const isBeingDeleted = deletions.useLatest(serverUrl, id, false);
  return (
    <Post
      {...props}
      {...state}
      isSaved={isSaved}
      isBeingDeleted={isBeingDeleted}
      highlightPinnedOrSaved={!skipSavedPostsHighlight}
      skipSavedHeader={skipSavedPostsHighlight}
      skipPinnedHeader
      shouldRenderReplyButton={false}
      showAddReaction={false}
    />
  );
}

function ChannelInfo({channelId}: {channelId: string}) {
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const channel = useObserved(() => observeChannel(database, channelId), [database, channelId]);
  const team = useObserved(
    () =>
      select(observeChannel(database, channelId), (stored) => stored?.teamId).pipe(
        switchMap((teamId) => (teamId ? observeTeam(database, teamId) : of(undefined))),
      ),
    [database, channelId],
  );
  const open = () => switchToChannelById(serverUrl, channelId);
  return (
    <View style={styles.line}>
      {channel && (
        <PressArea
          onPress={open}
          style={({pressed, hovered}) => [styles.button, (pressed || hovered) && styles.touched]}
          testID='channel_info.channel_display_name'
        >
          {({pressed}) => (
            <Text numberOfLines={1} style={[styles.channel, pressed && styles.pressed]}>
              {channel.displayName}
            </Text>
          )}
        </PressArea>
      )}
      {team?.displayName ? (
        <Text numberOfLines={1} style={styles.team} testID='channel_info.team_display_name'>
          {team.displayName}
        </Text>
      ) : null}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {paddingBottom: 8},
  line: {
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: ROW_PADDING - 8,
    paddingRight: ROW_PADDING,
  },
  button: {flexShrink: 1, paddingHorizontal: 8, paddingVertical: 4, borderRadius: 4},
  touched: {backgroundColor: changeOpacity(theme.buttonBg, 0.08)},
  channel: {...typography('Body', 75, 'SemiBold'), color: dimmedColor(theme)},
  pressed: {color: theme.buttonBg},
  team: {
    ...typography('Body', 75),
    // A long channel name is cut before the team's.
    flexShrink: 0,
    maxWidth: '50%',
    paddingLeft: 8,
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderLeftColor: changeOpacity(theme.centerChannelColor, 0.32),
    color: dimmedColor(theme),
  },
}));
