import {use, useState} from 'react';
import {type LayoutChangeEvent, View} from 'react-native';
import {of, switchMap} from 'rxjs';

import {useChangingReactions} from '@/actions/remote/reaction';
import {Files} from '@/components/files';
import {FormattedText} from '@/components/formatted_text';
import {Reactions} from '@/components/reactions';
import {type ScreenName, Screens} from '@/constants/screens';
import {readableWidth} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import type {UserModel} from '@/database/models/user';
import {observeReactionsForPost} from '@/database/queries/reaction';
import {observeCanManageChannelMembers} from '@/database/queries/role';
import {observeIsReplyOfInterest} from '@/database/queries/shown_posts';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {device} from '@/platform/device';
import {blendColors} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';
import type {PostTranslation} from '@/types/post';
import {getViewPortWidth} from '@/utils/images';
import {safeArrayCast} from '@/utils/json';
import {
  hasInteractivePostContent,
  isEdited,
  isPostEphemeral,
  isPostFailed,
  isPostPendingOrFailed,
  metadataOf,
  propsOf,
} from '@/utils/post';
import type {SearchPattern} from '@/utils/search_terms';

import {Acknowledgements} from '../../acknowledgements';
import {AddMembers} from '../../add_members';
import {Content} from '../../content';
import {type PostConfig, useIsJumboEmoji, usePostConfig} from '../../post_config';
import {PostFiles} from '../named_frame';
import {pluginPartOf} from '../plugin_parts';
import {Failed} from './failed';
import {JumboEmoji} from './jumbo_emoji';
import {Message, type MessageProps} from './message';

export type BodyProps = {
  post: PostModel;
  author?: UserModel;
  location: ScreenName;
  isCRTEnabled?: boolean;
  /** Whether the row is tinted. */
  highlight: boolean;
  /** Whether a reply's bar runs on into the row above, and into the one below. */
  joinsPrevious: boolean;
  joinsNext: boolean;
  showAddReaction: boolean;
  searchPatterns?: SearchPattern[];
  translation?: PostTranslation;
};

type Part = Pick<MessageProps, 'post' | 'location' | 'isReplyPost' | 'layoutWidth'>;

/** What stands under the header of an ordinary post. */
export function Body(props: BodyProps) {
  const {post, author, location, isCRTEnabled, highlight, searchPatterns, translation} = props;
  const styles = getStyles(useTheme());
  const config = usePostConfig();
  const [layoutWidth, setLayoutWidth] = useState(0);

  if (post.deleteAt > 0) {
    return <FormattedText id='post_body.deleted' defaultMessage='(message deleted)' style={styles.deleted} />;
  }
  const isReplyPost = post.rootId !== '' && location !== Screens.THREAD;
  const part = {post, location, isReplyPost, layoutWidth};
  const fromPlugin = {post, author, location, currentUserId: config.viewer.id};
  const bindings = config.appsEnabled ? pluginPartOf('content', fromPlugin) : undefined;
  const showsContent = Boolean(bindings) || hasContent(post, config);
  const isSaved = location === Screens.SAVED_MESSAGES;
  // On a desktop, a page that lies beside the conversation can leave less room than pictures usually have.
  const measure = ({nativeEvent: {layout}}: LayoutChangeEvent) =>
    setLayoutWidth(isSaved || layout.width < getViewPortWidth(isReplyPost, true) ? layout.width : 0);

  const hasReplyBar = isReplyPost && !(isCRTEnabled && location === Screens.PERMALINK);
  // Most posts need no row around their parts. A post that is being sent has one from the start, so that its parts are
  // not built anew when it fails and gets a button beside them.
  const hasSides = hasReplyBar || isPostPendingOrFailed(post);
  const isFailed = isPostFailed(post);
  const parts = (
    <View
      style={[
        styles.parts,
        showsContent && !post.message && styles.contentFirst,
        hasSides && (isFailed && !use(PostFiles) ? styles.partsAtMark : styles.partsBetween),
      ]}
      onLayout={isSaved || device.isDesk() ? measure : undefined}
    >
      {pluginPartOf('text', fromPlugin) ?? (
        <MessagePart {...part} highlight={highlight} searchPatterns={searchPatterns} translation={translation} />
      )}
      {showsContent && <Content {...part} qxBlocksEnabled={config.qxBlocksEnabled} bindings={bindings} />}
      <Attachments {...part} />
      <Responses {...props} />
    </View>
  );

  return hasSides ? (
    <View style={[styles.row, isFailed && readableWidth()]}>
      {hasReplyBar && <ReplyBar {...props} />}
      {parts}
      {isFailed && <Failed post={post} />}
    </View>
  ) : (
    parts
  );
}

function hasContent(post: PostModel, {qxBlocksEnabled}: PostConfig) {
  const lists = [metadataOf(post).embeds, propsOf(post).attachments];
  return lists.some((list) => safeArrayCast(list).length > 0) || hasInteractivePostContent(post, qxBlocksEnabled);
}

function MessagePart(props: MessageProps) {
  const {post} = props;
  const isJumboEmoji = useIsJumboEmoji(post.message);
  if (isPostEphemeral(post) && propsOf(post).add_channel_member) {
    return <OfferToAdd {...props} />;
  }
  if (isJumboEmoji) {
    return <JumboEmoji value={post.message} isEdited={isEdited(post)} />;
  }
  return post.message || isEdited(post) ? <Message {...props} /> : null;
}

/** Offers to add the mentioned people. A user who may not add them sees only the server's message. */
function OfferToAdd(props: MessageProps) {
  const {post, location} = props;
  const {database} = useServer();
  const mayAdd = useObserved(
    () =>
      observeCurrentUser(database).pipe(
        switchMap((user) => observeCanManageChannelMembers(database, post.channelId, user)),
      ),
    [database, post.channelId],
  );
  return mayAdd ? <AddMembers post={post} location={location} /> : <Message {...props} />;
}

function Attachments({post, ...place}: Part) {
  const rules = usePostConfig();
  const filesInfo = use(PostFiles);
  return filesInfo ? (
    <Files
      {...place}
      filesInfo={filesInfo}
      rules={rules}
      failed={isPostFailed(post)}
      postId={post.id}
      postProps={propsOf(post)}
    />
  ) : null;
}

function Responses({post, location, showAddReaction}: BodyProps) {
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const asksForAcknowledgement =
    usePostConfig().isPostAcknowledgementEnabled && metadataOf(post).priority?.requested_ack;
  const isReacting = useChangingReactions(serverUrl, post.id) !== '';
  const hasStored = useObserved(
    () => observeReactionsForPost(database, post.id),
    [database, post.id],
    (reactions) => reactions.length > 0 || undefined,
  );
  const hasReactions = isReacting || Boolean(hasStored);
  const showsReactions = hasReactions && showAddReaction;

  return asksForAcknowledgement || showsReactions ? (
    <View style={styles.responses}>
      {asksForAcknowledgement && <Acknowledgements post={post} location={location} hasReactions={hasReactions} />}
      {showsReactions && <Reactions post={post} location={location} />}
    </View>
  ) : null;
}

function ReplyBar({post, location, isCRTEnabled, joinsPrevious, joinsNext}: BodyProps) {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const {viewer} = usePostConfig();
  const mayHighlight = !isCRTEnabled && location === Screens.CHANNEL;
  const isOfInterest = useObserved(
    () => (mayHighlight ? observeIsReplyOfInterest(database, post, viewer) : of(false)),
    [database, post, viewer, mayHighlight],
  );
  return (
    <View
      style={[
        styles.replyBar,
        isOfInterest && styles.highlightedBar,
        joinsPrevious && styles.barUpwards,
        joinsNext && styles.barDownwards,
      ]}
      testID={isOfInterest ? 'post.reply_bar.highlighted' : 'post.reply_bar'}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row'},
  parts: {gap: 10},
  contentFirst: {paddingTop: 4},
  partsBetween: {flex: 1, minWidth: 0},
  /** Keeps the mark of an unsent message beside a short text in a wide window. Files need the whole width. */
  partsAtMark: {flexShrink: 1, minWidth: 0},
  deleted: {...typography(), ...textSize(15, 20), color: theme.centerChannelColor},
  responses: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start', rowGap: 8},
  replyBar: {
    width: 3,
    marginRight: 7,
    backgroundColor: blendColors(theme.centerChannelBg, theme.centerChannelColor, 0.1),
  },
  highlightedBar: {backgroundColor: theme.mentionHighlightBg},
  barUpwards: {marginTop: -4},
  barDownwards: {marginBottom: -4},
}));
