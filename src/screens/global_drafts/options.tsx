import {defineMessages, useIntl} from 'react-intl';

import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {FittedSheet} from '@/components/bottom_sheet/fitted_sheet';
import {BaseOption} from '@/components/menu/base_option';
import {CopyTextOption} from '@/components/menu/copy_text_option';
import {DRAFT_TYPE_DRAFT} from '@/constants/draft';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeDraftById} from '@/database/queries/draft';
import {observeScheduledPostById} from '@/database/queries/scheduled_post';
import {useServer} from '@/database/server_context';
import {useLeaveWhen} from '@/managers/navigation/back';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {PropsOf} from '@/managers/navigation/screen_props';

import {SendDraft} from './send_draft';
import {deleteAfterAsking, isScheduledPostModel, openPlaceOf, type Unsent} from './unsent';

const messages = defineMessages({
  draftTitle: {id: 'draft.option.header', defaultMessage: 'Draft actions'},
  scheduledTitle: {id: 'scheduled_post.option.header', defaultMessage: 'Message actions'},
  edit: {id: 'draft.options.edit.title', defaultMessage: 'Edit draft'},
  reschedule: {id: 'draft.options.reschedule.title', defaultMessage: 'Reschedule'},
  deleteDraft: {id: 'draft.options.delete.title', defaultMessage: 'Delete draft'},
  deleteScheduled: {id: 'scheduled_post.options.delete.title', defaultMessage: 'Delete'},
});

export function DraftScheduledPostOptions({draftId, draftType}: PropsOf<typeof Screens.DRAFT_SCHEDULED_POST_OPTIONS>) {
  const {database} = useServer();
  const observePost = draftType === DRAFT_TYPE_DRAFT ? observeDraftById : observeScheduledPostById;
  const stored = useObservedAll(() => ({post: observePost(database, draftId)}), [observePost, database, draftId]);
  useLeaveWhen(Screens.DRAFT_SCHEDULED_POST_OPTIONS, Boolean(stored && !stored.post));
  const post = stored?.post;
  return post ? (
    <FittedSheet screen={Screens.DRAFT_SCHEDULED_POST_OPTIONS} testID='draft_options'>
      <Options post={post} />
    </FittedSheet>
  ) : null;
}

function Options({post}: {post: Unsent}) {
  const intl = useIntl();
  const server = useServer();
  const isScheduled = isScheduledPostModel(post);
  return (
    <BottomSheetContent title={intl.formatMessage(isScheduled ? messages.scheduledTitle : messages.draftTitle)}>
      <CopyTextOption postMessage={post.message} />
      {!isScheduled && (
        <BaseOption
          message={messages.edit}
          iconName='pencil-outline'
          onPress={() => openPlaceOf(intl, server, post)}
          testID='edit_draft'
        />
      )}
      <SendDraft post={post} />
      {isScheduled && (
        <BaseOption
          message={messages.reschedule}
          iconName='clock-send-outline'
          onPress={() => navigateToScreen(Screens.RESCHEDULE_DRAFT, {draftId: post.id})}
          testID='rescheduled_draft'
        />
      )}
      <BaseOption
        message={isScheduled ? messages.deleteScheduled : messages.deleteDraft}
        iconName='trash-can-outline'
        isDestructive
        onPress={() => deleteAfterAsking(intl, server.serverUrl, post)}
        testID='delete_draft'
      />
    </BottomSheetContent>
  );
}
