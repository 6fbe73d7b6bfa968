import {useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {removePost} from '@/actions/local/post';
import {CustomStatusEmoji} from '@/components/emoji/custom_status_emoji';
import {PostPriorityLabel} from '@/components/labels/post_priority_label';
import {BotTag, GuestTag, Tag} from '@/components/labels/tag';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {TranslateIcon} from '@/components/translate_icon';
import {useActiveCustomStatus} from '@/components/user/use_active_custom_status';
import {VimbraIcon} from '@/components/vimbra_icon';
import type {PostPriorityType} from '@/constants/post';
import {type ScreenName, Screens} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import type {UserModel} from '@/database/models/user';
import {useServerUrl} from '@/database/server_context';
import {device} from '@/platform/device';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import type {PostTranslation} from '@/types/post';
import {isUnrevealedBoRPost} from '@/utils/burn_on_read';
import {startDetached} from '@/utils/detached';
import {
  fromAutoResponder,
  hasAiGeneratedMetadata,
  isFromWebhook,
  isOnlyVisibleToViewer,
  isPostEphemeral,
  isPostPendingOrFailed,
  isSystemMessage,
  isSystemNotice,
  metadataOf,
  postUserDisplayName,
  propsOf,
} from '@/utils/post';
import {nonBreakingString} from '@/utils/text';
import {ensureString} from '@/utils/type_tests';

import {useIsLandscape, usePostConfig} from '../../post_config';
import {openAuthorProfile} from '../presses';
import {ExpiryCountdown} from './expiry_countdown';
import {getHeaderStyles, OnlyVisibleToYou, PostTime} from './parts';
import {HeaderCommentedOn, HeaderReply} from './replies';

type Props = {
  post: PostModel;
  /** `null` if the post has no known author, `undefined` until the database has answered. */
  author: UserModel | null | undefined;
  location: ScreenName;
  isFirstReply: boolean;
  showsReplyCount: boolean;
  priority?: PostPriorityType;
  translation?: PostTranslation;
};

type Authored = {post: PostModel; author?: UserModel};

export function Header({post, author, location, isFirstReply, showsReplyCount, priority, translation}: Props) {
  const theme = useTheme();
  const serverUrl = useServerUrl();
  const isEphemeral = isPostEphemeral(post);
  const expiryTime = metadataOf(post).expire_at;

  return (
    <>
      <View style={[getHeaderStyles(theme).line, isPostPendingOrFailed(post) && styles.unsent]}>
        {author !== undefined && <HeaderDisplayName post={post} author={author ?? undefined} location={location} />}
        {!isSystemNotice(post) && <HeaderTag post={post} author={author ?? undefined} />}
        <PostTime createAt={post.createAt} />
        {translation && <TranslateIcon translationState={translation.state} />}
        {isOnlyVisibleToViewer(post) && <OnlyVisibleToYou />}
        {priority && <PostPriorityLabel label={priority} />}
        {isUnrevealedBoRPost(post) && <VimbraIcon name='fire' size={16} color={theme.dndIndicator} />}
        {expiryTime ? (
          <ExpiryCountdown
            expiryTime={expiryTime}
            onExpiry={() => startDetached(removePost(serverUrl, post), 'Burning a post')}
          />
        ) : null}
        {hasAiGeneratedMetadata(post) && <AiGeneratedIndicator post={post} />}
        {showsReplyCount && (!post.rootId || (isEphemeral && !isFirstReply)) && (
          <HeaderReply post={post} location={location} />
        )}
      </View>
      {isFirstReply && location === Screens.CHANNEL && <HeaderCommentedOn rootId={post.rootId} />}
    </>
  );
}

function HeaderDisplayName({post, author, location}: Authored & {location: ScreenName}) {
  const intl = useIntl();
  const {name: nameStyle} = getHeaderStyles(useTheme());
  const {enablePostUsernameOverride, isCustomStatusEnabled} = usePostConfig();
  const openProfile = () => openAuthorProfile(post, location);

  const name = postUserDisplayName(post, author, enablePostUsernameOverride, intl.locale);
  const isByPerson = !isSystemMessage(post) && !isFromWebhook(post) && !author?.isBot;
  const status = useActiveCustomStatus(isCustomStatusEnabled && isByPerson ? author : undefined);
  return (
    <TouchFeedback
      onPress={openProfile}
      disabled={!name}
      style={[styles.author, useIsLandscape() && styles.landscapeAuthor]}
    >
      <Text numberOfLines={1} style={nameStyle} testID='post_header.display_name'>
        {nonBreakingString(name)}
      </Text>
      <CustomStatusEmoji customStatus={status} />
    </TouchFeedback>
  );
}

function HeaderTag({post, author}: Authored) {
  const intl = useIntl();
  const {hideGuestTags} = usePostConfig();
  if (isFromWebhook(post) || author?.isBot) {
    return <BotTag size='xs' testID='post_header.bot.tag' />;
  }
  if (author?.isGuest && !hideGuestTags) {
    return <GuestTag size='xs' testID='post_header.guest.tag' />;
  }
  return fromAutoResponder(post) ? (
    <Tag
      message={intl.formatMessage({id: 'post_info.auto_responder', defaultMessage: 'Automatic Reply'})}
      size='xs'
      uppercase
    />
  ) : null;
}

function AiGeneratedIndicator({post}: {post: PostModel}) {
  const intl = useIntl();
  const theme = useTheme();
  const {ai_generated_by: userId, ai_generated_by_username: username} = propsOf(post);
  const label =
    userId === post.userId
      ? intl.formatMessage({id: 'post_info.ai_generated.self', defaultMessage: 'AI-generated'})
      : intl.formatMessage(
          {id: 'post_info.ai_generated.by_user', defaultMessage: 'Message posted by @{username}'},
          {username: ensureString(username)},
        );
  return <VimbraIcon name='creation-outline' size={14} color={dimmedColor(theme)} accessibilityLabel={label} />;
}

/**
 * How wide an author's name may be. In larger letters the time stands below a long name, which would be cut beside it.
 */
const besideTime = (share: '60%' | '70%') => (device.textScale > 1 ? '100%' : share);

const styles = StyleSheet.create({
  unsent: {opacity: 0.5},
  author: {maxWidth: besideTime('60%'), flexDirection: 'row', alignItems: 'center', gap: 4},
  landscapeAuthor: {maxWidth: besideTime('70%')},
});
