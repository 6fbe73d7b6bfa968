import {useIntl} from 'react-intl';

import {addReaction, removeReaction, toggleReaction} from '@/actions/remote/reaction';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {MAX_ALLOWED_REACTIONS} from '@/constants/emoji';
import type {ScreenName} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {useObservedAll} from '@/database/hooks';
import {observeReactionRights, observeReactionsForPost} from '@/database/queries/reaction';
import {observeCurrentUserId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {openEmojiPicker, openReactions} from '@/managers/navigation/openers';
import {tellingFailure} from '@/managers/snack_bar';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {startDetached} from '@/utils/detached';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {VimbraIcon} from '../vimbra_icon';
import {ReactionChip} from './chip';
import {useReactionGroups} from './groups';

type Props = {post: {id: string; channelId: string}; location: ScreenName};

const LONG_PRESS_MS = 350;

/** The reactions under a post. The row around them must wrap. */
export function Reactions({post: {id: postId, channelId}, location}: Props) {
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const stored = useObservedAll(
    () => ({
      currentUserId: observeCurrentUserId(database),
      reactions: observeReactionsForPost(database, postId),
      rights: observeReactionRights(database, channelId),
    }),
    [database, postId, channelId],
  );
  const groups = useReactionGroups(stored?.reactions);
  if (!stored) {
    return null;
  }
  const {canAdd, canRemove} = stored.rights;

  function toggle(emojiName: string, isMine: boolean) {
    if (isMine ? canRemove : canAdd) {
      startDetached(tellingFailure((isMine ? removeReaction : addReaction)(serverUrl, postId, emojiName)), 'Reacting');
    }
  }

  return (
    <>
      {groups.map((group) => {
        const isMine = group.userIds.includes(stored.currentUserId);
        return (
          <ReactionChip
            key={group.emojiName}
            group={group}
            highlight={isMine}
            aria-pressed={isMine}
            onPress={() => toggle(group.emojiName, isMine)}
            onLongPress={() => openReactions({initialEmoji: group.emojiName, location, postId})}
            delayLongPress={LONG_PRESS_MS}
            style={styles.chip}
          />
        );
      })}
      {canAdd && groups.length < MAX_ALLOWED_REACTIONS && <AddReaction postId={postId} />}
    </>
  );
}

function AddReaction({postId}: {postId: string}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const {serverUrl} = useServer();
  const pick = usePreventDoubleTap(() =>
    openEmojiPicker((emojiName) =>
      startDetached(tellingFailure(toggleReaction(serverUrl, postId, emojiName)), 'Reacting'),
    ),
  );
  return (
    <PressArea
      onPress={pick}
      style={usePressableOpacityStyle([styles.chip, styles.add])}
      accessibilityLabel={useIntl().formatMessage({id: 'reactions.add', defaultMessage: 'Add reaction'})}
    >
      <VimbraIcon name='emoticon-plus-outline' size={24} color={dimmedColor(theme)} />
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  chip: {
    marginRight: 8,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  add: {width: 36, height: 32, alignItems: 'center', justifyContent: 'center', borderRadius: 4},
}));
