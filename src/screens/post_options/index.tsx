import {useIntl} from 'react-intl';

import {FittedSheet} from '@/components/bottom_sheet/fitted_sheet';
import {CopyTextOption} from '@/components/menu/copy_text_option';
import {type ScreenName, Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {useServer} from '@/database/server_context';
import {useLeaveWhen} from '@/managers/navigation/back';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {AppBindingsPostOptions, usePostMenuBindings} from '@/plugins/apps/post_options';
import type {RawPost} from '@/types/post';
import {useIsCopyProtected} from '@/utils/copy_protection';
import {isSystemMessage} from '@/utils/post';
import {getPostIdsForCombinedUserActivityPost} from '@/utils/user_activity';

import {observeOffers, type Offers} from './offers';
import {DeletePostOption, EditOption, MarkAsUnreadOption, PinChannelOption} from './own_options';
import {ReactionBar} from './reaction_bar';
import {BORReadReceipts} from './read_receipts';
import {
  CopyPermalinkOption,
  FollowThreadOption,
  ReplyOption,
  SaveOption,
  ShowTranslationOption,
} from './shared_options';

export function PostOptions({
  sourceScreen,
  postId,
  post: combinedPost,
  showAddReaction = false,
}: PropsOf<typeof Screens.POST_OPTIONS>) {
  const {serverUrl, database} = useServer();
  const {locale} = useIntl();
  const isCopyProtected = useIsCopyProtected();
  const id = postId ?? getPostIdsForCombinedUserActivityPost(combinedPost?.id ?? '').at(-1) ?? '';
  const offers = useObserved(
    () => observeOffers(database, id, {serverUrl, sourceScreen, showAddReaction, isCopyProtected, locale}),
    [serverUrl, database, id, sourceScreen, showAddReaction, isCopyProtected, locale],
  );
  const isEmpty = offers && !offers.reactions && !Object.values(offers.rows).includes(true);
  useLeaveWhen(Screens.POST_OPTIONS, offers === null || Boolean(isEmpty));
  return offers && !isEmpty ? <Sheet {...offers} sourceScreen={sourceScreen} combinedPost={combinedPost} /> : null;
}

type SheetProps = Offers & {sourceScreen: ScreenName; combinedPost?: RawPost};

function Sheet({post, thread, receipts, reactions, rows, sourceScreen, combinedPost}: SheetProps) {
  const bindings = usePostMenuBindings();
  const showsBindings = bindings.length > 0 && !isSystemMessage(post);
  return (
    <FittedSheet screen={Screens.POST_OPTIONS} testID='post_options'>
      {receipts && <BORReadReceipts post={post} />}
      {reactions && <ReactionBar postId={post.id} recent={reactions} />}
      {rows.reply && <ReplyOption post={post} />}
      {rows.follow && thread && <FollowThreadOption thread={thread} />}
      {rows.markAsUnread && <MarkAsUnreadOption post={post} sourceScreen={sourceScreen} />}
      {rows.copyLink && <CopyPermalinkOption post={post} />}
      {rows.showTranslation && <ShowTranslationOption postId={post.id} />}
      {rows.save && <SaveOption postId={post.id} />}
      {rows.copyText && <CopyTextOption postMessage={post.messageSource || post.message} />}
      {rows.pin && <PinChannelOption postId={post.id} isPostPinned={post.isPinned} />}
      {rows.edit && <EditOption post={post} canDelete={rows.delete} />}
      {rows.delete && <DeletePostOption post={combinedPost ?? post} />}
      {showsBindings && <AppBindingsPostOptions post={post} bindings={bindings} sourceScreen={sourceScreen} />}
    </FittedSheet>
  );
}
