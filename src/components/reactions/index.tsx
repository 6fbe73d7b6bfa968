import {useIntl} from 'react-intl';

import {
  addReaction,
  ownReactions,
  removeReaction,
  reactionKey,
  toggleReaction,
  useChangingReactions,
} from '@/actions/remote/reaction';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {MAX_ALLOWED_REACTIONS} from '@/constants/emoji';
import type {ScreenName} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeReactionRights, observeReactionsForPost} from '@/database/queries/reaction';
import {observeCurrentUserId} from '@/database/queries/system';
import {useServer, useServerUrl} from '@/database/server_context';
import {openEmojiPicker, openReactions} from '@/managers/navigation/openers';
import {afterSheet} from '@/managers/navigation/sheet';
import {tellingFailure} from '@/managers/snack_bar';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {startDetached} from '@/utils/detached';

import {VimbraIcon} from '../vimbra_icon';
import {ReactionChip} from './chip';
import {type ReactionGroup, useReactionGroups} from './groups';

type Props = {post: {id: string; channelId: string}; location: ScreenName};

const LONG_PRESS_MS = 350;

/** The reactions under a post. The row around them must wrap. */
export function Reactions({post: {id: postId, channelId}, location}: Props) {
  const {serverUrl, database} = useServer();
  const stored = useObservedAll(
    () => ({
      currentUserId: observeCurrentUserId(database),
      reactions: observeReactionsForPost(database, postId),
      rights: observeReactionRights(database, channelId),
    }),
    [database, postId, channelId],
  );
  const groups = useReactionGroups(stored?.reactions, useChangingReactions(serverUrl, postId));
  if (!stored) {
    return null;
  }
  const {currentUserId, rights} = stored;
  return (
    <>
      {groups.map((group) => (
        <Reaction key={group.emojiName} {...{group, postId, location, currentUserId, rights}} />
      ))}
      {rights.canAdd && groups.length < MAX_ALLOWED_REACTIONS && <AddReaction postId={postId} />}
    </>
  );
}

type ReactionProps = {
  group: ReactionGroup;
  postId: string;
  location: ScreenName;
  currentUserId: string;
  rights: {canAdd: boolean; canRemove: boolean};
};

/** Counts the user's own reaction as it was chosen last. */
function Reaction({group: {emojiName, userIds}, postId, location, currentUserId, rights}: ReactionProps) {
  const serverUrl = useServerUrl();
  const key = reactionKey(postId, emojiName);
  const isMine = ownReactions.useLatest(serverUrl, key, userIds.includes(currentUserId));
  const others = userIds.filter((id) => id !== currentUserId);
  function toggle() {
    if (isMine ? rights.canRemove : rights.canAdd) {
      startDetached(tellingFailure((isMine ? removeReaction : addReaction)(serverUrl, postId, emojiName)), 'Reacting');
    }
  }
  return (
    <ReactionChip
      group={{emojiName, userIds: isMine ? [...others, currentUserId] : others}}
      highlight={isMine}
      aria-pressed={isMine}
      onPress={toggle}
      onLongPress={() => openReactions({initialEmoji: emojiName, location, postId})}
      delayLongPress={LONG_PRESS_MS}
      style={getStyles(useTheme()).chip}
    />
  );
}

function AddReaction({postId}: {postId: string}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const {serverUrl} = useServer();
  const pick = () =>
    openEmojiPicker((emojiName) =>
      startDetached(
        afterSheet(() => tellingFailure(toggleReaction(serverUrl, postId, emojiName))),
        'Reacting',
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

const getStyles = makeStyleSheetFromTheme((theme) => ({
  chip: {
    marginRight: 8,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  add: {width: 36, height: 32, alignItems: 'center', justifyContent: 'center', borderRadius: 4},
}));
