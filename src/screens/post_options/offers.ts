import {combineLatest, map, type Observable, type ObservedValueOf, of, switchMap} from 'rxjs';

import {MAX_ALLOWED_REACTIONS} from '@/constants/emoji';
import {Permissions} from '@/constants/permissions';
import {type ScreenName, Screens} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {observeChannel, observeIsChannelAutotranslated, observeIsReadOnlyChannel} from '@/database/queries/channel';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeConfigIntValue, observeConfigValue} from '@/database/queries/config';
import {observePost} from '@/database/queries/post';
import {observeReactionsForPost} from '@/database/queries/reaction';
import {observePermissionForPost} from '@/database/queries/role';
import {observeRecentReactions} from '@/database/queries/system';
import {observeThreadById} from '@/database/queries/thread';
import {observeCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {isBoRPost, isUnrevealedBoRPost} from '@/utils/burn_on_read';
import {getPostTranslation, isFromWebhook, isSystemMessage} from '@/utils/post';
import {serverNow} from '@/utils/server_time';
import {isMinimumServerVersion} from '@/utils/server_version';

/** Where the sheet was opened. */
export type Setting = {
  serverUrl: string;
  sourceScreen: ScreenName;
  showAddReaction: boolean;
  isCopyProtected: boolean;
  locale: string;
};

export type Offers = ReturnType<typeof offersFor>;

type Facts = ObservedValueOf<ReturnType<typeof observeFacts>>;

const NO_LIMIT = -1;

/** What the user can do with a post. Null when it is gone, or its channel is. */
export function observeOffers(database: Database, postId: string, setting: Setting): Observable<Offers | null> {
  return observePost(database, postId).pipe(
    switchMap((post) =>
      post && !post.deleteAt
        ? observeFacts(database, post).pipe(map((facts) => (facts.channel ? offersFor(post, facts, setting) : null)))
        : of(null),
    ),
  );
}

function offersFor(post: PostModel, facts: Facts, setting: Setting) {
  const {serverUrl, sourceScreen, showAddReaction, isCopyProtected, locale} = setting;
  const {may, thread} = facts;
  const isOwn = post.userId === facts.user?.id;
  const isMessage = !isSystemMessage(post);
  const burns = isBoRPost(post);
  const isLasting = isMessage && !burns;
  const isReadable = isMessage && (isOwn || !isUnrevealedBoRPost(post));
  const isArchived = Boolean(facts.channel?.deleteAt);
  const isOpen = !isArchived && !facts.isReadOnly;
  const mayWrite = isOpen && may.post;

  return {
    post,
    thread,
    receipts: burns && isOwn,
    reactions:
      showAddReaction &&
      isReadable &&
      isOpen &&
      may.react &&
      facts.emojiCount < MAX_ALLOWED_REACTIONS &&
      facts.recentReactions,
    rows: {
      reply: isLasting && mayWrite && sourceScreen !== Screens.THREAD,
      follow: Boolean(thread) && sourceScreen === Screens.CHANNEL,
      markAsUnread: isMessage && !isArchived && (!isOwn || isFromWebhook(post)),
      copyLink: isMessage && !isCopyProtected && (!burns || isOwn),
      showTranslation: facts.isTranslated && post.type === '' && getPostTranslation(post, locale)?.state === 'ready',
      save: isReadable,
      copyText: isLasting && !isCopyProtected && post.message !== '',
      pin: isLasting && isOpen,
      edit:
        isLasting &&
        mayWrite &&
        may.edit &&
        (isOwn || may.editOthers) &&
        isInTimeToEdit(post, facts, serverNow(serverUrl)),
      delete: mayWrite && (isOwn ? may.delete : may.deleteOthers && !burns),
    },
  };
}

function isInTimeToEdit({createAt}: PostModel, {editSeconds, allowEditPost, version}: Facts, now: number) {
  const isLimitedByOldPolicy =
    allowEditPost === Permissions.ALLOW_EDIT_POST_TIME_LIMIT && !isMinimumServerVersion(version, 6);
  return (editSeconds === NO_LIMIT && !isLimitedByOldPolicy) || now < createAt + editSeconds * 1000;
}

function observeFacts(database: Database, post: PostModel) {
  return combineLatest({
    user: observeCurrentUser(database),
    channel: observeChannel(database, post.channelId),
    isReadOnly: observeIsReadOnlyChannel(database, post.channelId),
    isTranslated: observeIsChannelAutotranslated(database, post.channelId),
    may: observePermissions(database, post),
    thread: observeIsCRTEnabled(database).pipe(
      switchMap((isEnabled) => (isEnabled ? observeThreadById(database, post.id) : of(undefined))),
    ),
    emojiCount: observeReactionsForPost(database, post.id).pipe(
      map((reactions) => new Set(reactions.map(({emojiName}) => emojiName)).size),
    ),
    recentReactions: observeRecentReactions(database),
    editSeconds: observeConfigIntValue(database, 'PostEditTimeLimit', NO_LIMIT),
    allowEditPost: observeConfigValue(database, 'AllowEditPost'),
    version: observeConfigValue(database, 'Version'),
  });
}

function observePermissions(database: Database, post: PostModel) {
  return observeCurrentUser(database).pipe(
    switchMap((user) => {
      const may = (permission: string, fallback = false) =>
        observePermissionForPost(database, post, user, permission, fallback);
      return combineLatest({
        post: may(Permissions.CREATE_POST),
        react: may(Permissions.ADD_REACTION, true),
        edit: may(Permissions.EDIT_POST),
        editOthers: may(Permissions.EDIT_OTHERS_POSTS),
        delete: may(Permissions.DELETE_POST),
        deleteOthers: may(Permissions.DELETE_OTHERS_POSTS),
      });
    }),
  );
}
