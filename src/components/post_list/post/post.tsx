import {memo, useEffect, useReducer} from 'react';
import {defineMessage, useIntl} from 'react-intl';
import {EMPTY} from 'rxjs';

import {ErrorBoundary, ErrorNotice} from '@/components/states/error_boundary';
import {POST_TIME_TO_FAIL} from '@/constants/post';
import {type ScreenName, Screens} from '@/constants/screens';
import {useObserved, useRecord} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observePostAuthor} from '@/database/queries/post';
import {observeLoadedThread} from '@/database/queries/shown_posts';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {isOwnBoRPost, isUnrevealedBoRPost} from '@/utils/burn_on_read';
import {
  fromAutoResponder,
  getPostTranslation,
  isOnlyVisibleToViewer,
  isPostEphemeral,
  isPostFailed,
  isPostPendingOrFailed,
  isSystemMessage,
  isSystemNotice,
} from '@/utils/post';
import type {SearchPattern} from '@/utils/search_terms';

import {usePostConfig} from '../post_config';
import {SystemAvatar, SystemHeader} from '../system/system_header';
import {SystemMessage} from '../system/system_message';
import {Avatar} from './avatar';
import {Body, type BodyProps} from './body/body';
import {UnrevealedBurnOnReadPost} from './body/unrevealed';
import {Header} from './header/header';
import {layoutOf} from './layout';
import {NamedFrame} from './named_frame';
import {pluginPartOf} from './plugin_parts';
import {PreHeader} from './pre_header';
import {longPressPost, pressPost} from './presses';
import {ShimmerAnimation} from './shimmer';
import {isWrittenBySystem} from './spoken_post';

export type PostProps = {
  post: PostModel;
  location: ScreenName;
  /** The older neighbour in the list. */
  previousPost?: PostModel;
  nextPost?: PostModel;
  /** The line above the new messages stands right above it. */
  isFirstNew?: boolean;
  /** Set if the list shows a single thread. */
  rootId?: string;
  isCRTEnabled?: boolean;
  isChannelAutotranslated?: boolean;
  isSaved?: boolean;
  /** What the user has chosen, until it is stored. */
  isPinned?: boolean;
  /** Dims the row until the server has deleted the post. */
  isBeingDeleted?: boolean;
  highlight?: boolean;
  highlightPinnedOrSaved?: boolean;
  skipSavedHeader?: boolean;
  skipPinnedHeader?: boolean;
  shouldRenderReplyButton?: boolean;
  /** Whether reactions are shown and offered. */
  showAddReaction?: boolean;
  searchPatterns?: SearchPattern[];
  testID?: string;
};

/** Timers may fire a moment early. */
const TIMER_SLACK = 20;

const DIMMED = {opacity: 0.5};

const FAILED = (
  <ErrorNotice
    message={defineMessage({id: 'post.error', defaultMessage: 'There has been an error rendering this post.'})}
  />
);

/** One post, under a `PostConfigProvider`. Files, reactions and the like that arrive later redraw only themselves. */
export const Post = memo(function Post(props: PostProps) {
  return (
    <ErrorBoundary fallback={FAILED}>
      <Row {...props} />
    </ErrorBoundary>
  );
});

function Row(props: PostProps) {
  const {location, isCRTEnabled, highlightPinnedOrSaved = true, showAddReaction = true, testID = 'post'} = props;
  const intl = useIntl();
  const theme = useTheme();
  const {serverUrl, database} = useServer();
  const {isPostPriorityEnabled} = usePostConfig();
  const post = useRecord(props.post);
  const previousPost = useRecord(props.previousPost);
  const stored = useAuthor(database, post);
  const author = stored ?? undefined;
  // The answer matters only below a post of the same author: below any other, the header is shown anyway.
  const hasReplies = useHasReplies(database, post, {isAsked: previousPost?.userId === post.userId});
  useRedrawWhenOverdue(post);

  const {isGrouped, isFirstReply, priority} = layoutOf(post, {
    previousPost,
    location,
    locale: intl.locale,
    isFromBot: Boolean(author?.isBot),
    hasReplies,
    isPostPriorityEnabled,
  });
  const isEphemeral = isPostEphemeral(post);
  const isBySystem = isWrittenBySystem(post);
  const isSaved = Boolean(props.isSaved && !props.skipSavedHeader);
  const isPinned = (props.isPinned ?? post.isPinned) && !props.skipPinnedHeader;
  const tint = props.highlight ? 0.5 : highlightPinnedOrSaved && (isSaved || isPinned) && 0.2;
  const translation =
    props.isChannelAutotranslated && post.type === '' ? getPostTranslation(post, intl.locale) : undefined;
  const isInsideThread = location === Screens.THREAD || (location === Screens.PERMALINK && Boolean(props.rootId));

  const avatar =
    isBySystem || fromAutoResponder(post) ? (
      <SystemAvatar />
    ) : (
      <Avatar post={post} author={author} location={location} />
    );
  const header = isBySystem ? (
    <SystemHeader createAt={post.createAt} isOnlyForViewer={isOnlyVisibleToViewer(post)} />
  ) : (
    <Header
      post={post}
      author={stored}
      location={location}
      isFirstReply={isFirstReply}
      priority={priority}
      translation={translation}
      showsReplyCount={Boolean(props.shouldRenderReplyButton) && !isCRTEnabled && location !== Screens.THREAD}
    />
  );

  return (
    <NamedFrame
      post={post}
      author={author}
      location={location}
      isFirstNew={props.isFirstNew}
      isAutotranslated={props.isChannelAutotranslated}
      showsThread={Boolean(isCRTEnabled && !isInsideThread && !post.rootId)}
      avatar={!isGrouped && avatar}
      isUnsent={isPostPendingOrFailed(post)}
      above={(isPinned || isSaved) && <PreHeader isPinned={isPinned} isSaved={isSaved} />}
      overlay={translation?.state === 'processing' && <ShimmerAnimation postId={post.id} />}
      onPress={() => pressPost(serverUrl, post, location)}
      onLongPress={() => longPressPost(database, post, location, showAddReaction)}
      hasOptionsButton={!isEphemeral && !isSystemMessage(post) && !isPostPendingOrFailed(post)}
      isFound={props.highlight}
      style={[
        tint ? {backgroundColor: changeOpacity(theme.mentionHighlightBg, tint)} : undefined,
        props.isBeingDeleted && DIMMED,
      ]}
      testID={`${testID}.${post.id}`}
    >
      {!isGrouped && header}
      <ErrorBoundary fallback={FAILED}>
        <Presentation
          post={post}
          author={author}
          location={location}
          isCRTEnabled={isCRTEnabled}
          highlight={Boolean(tint)}
          joinsPrevious={isGrouped}
          joinsNext={props.nextPost?.rootId === post.rootId}
          showAddReaction={showAddReaction}
          searchPatterns={props.searchPatterns}
          translation={translation}
        />
      </ErrorBoundary>
    </NamedFrame>
  );
}

function Presentation(props: BodyProps) {
  const {post, author, location} = props;
  const {viewer} = usePostConfig();
  if (isPostEphemeral(post)) {
    return <Body {...props} />;
  }
  if (isSystemNotice(post)) {
    return <SystemMessage post={post} author={author} location={location} />;
  }
  if (isUnrevealedBoRPost(post) && !isOwnBoRPost(post, viewer.id)) {
    return <UnrevealedBurnOnReadPost post={post} />;
  }
  return pluginPartOf('body', {post, author, location, currentUserId: viewer.id}) ?? <Body {...props} />;
}

/** `null` if the post has no known author, `undefined` until the database has answered. */
function useAuthor(database: Database, post: PostModel) {
  return useObserved(
    () => observePostAuthor(database, post),
    [database, post],
    (user) => user ?? null,
  );
}

/** Assumes at first that only replies belong to a thread with replies: mostly right, it saves a second drawing. */
function useHasReplies(database: Database, post: PostModel, {isAsked}: {isAsked: boolean}) {
  const isReply = post.rootId !== '';
  const isOtherwise = useObserved(
    () => (isAsked ? observeLoadedThread(database, post) : EMPTY),
    [database, post, isAsked],
    (chunks) => chunks.length > 0 !== isReply || undefined,
  );
  return isOtherwise ? !isReply : isReply;
}

/** A pending post counts as failed after some time, without any change of its record, so a timer redraws it. */
function useRedrawWhenOverdue(post: PostModel) {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const failsAt = isPostPendingOrFailed(post) && !isPostFailed(post) ? post.updateAt + POST_TIME_TO_FAIL : undefined;
  useEffect(() => {
    const timer = failsAt === undefined ? undefined : setTimeout(redraw, failsAt - Date.now() + TIMER_SLACK);
    return () => clearTimeout(timer);
  }, [failsAt]);
}
