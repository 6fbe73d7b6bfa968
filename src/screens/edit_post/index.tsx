import {PortalProvider} from '@gorhom/portal';
import {type RefObject, type SetStateAction, useEffect, useRef, useState} from 'react';
import {defineMessages, type IntlShape, useIntl} from 'react-intl';
import {SafeAreaView} from 'react-native-safe-area-context';

import {addToDraft, restoreDraft} from '@/actions/local/draft_text';
import {deletePost, editPost, edits} from '@/actions/remote/post_change';
import {KeyboardStateProvider} from '@/components/composer/keyboard/provider';
import {observeMentionNameIndex} from '@/components/composer/mentions/use_mention_name_index';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {LoadingView} from '@/components/states/loading';
import {MAX_MESSAGE_LENGTH_FALLBACK} from '@/constants/draft';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {getChannelById} from '@/database/queries/channel';
import {observeConfigIntValue} from '@/database/queries/config';
import {observePost} from '@/database/queries/post';
import {useServer, useServerUrl} from '@/database/server_context';
import {askYesOrNo, UNSAVED} from '@/managers/alerts';
import {useAndroidHardwareBackHandler, useFormRequest, useLeaveWhen} from '@/managers/navigation/back';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {getCurrentThreadId} from '@/managers/reading';
import {showAlert} from '@/platform/alerts';
import {setClipboardText} from '@/platform/clipboard';
import {catchTyping} from '@/platform/composer_input';
import {useRewriting} from '@/plugins/agents/rewriting';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import type {MentionPick} from '@/types/draft';
import type {FileInfo} from '@/types/file';
import {isCopyProtected} from '@/utils/copy_protection';
import {startDetached} from '@/utils/detached';
import {getErrorMessage, isPassingFailure, isServerError} from '@/utils/errors';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {changeMarkedText, type MarkedText, withMentionPicks} from '@/utils/marked_text';
import {type MentionNameIndex, toDisplayMentions, toStoredMentions} from '@/utils/mention_names';

import {EditPostInput} from './input';
import {PostError} from './post_error';
import {useAttachments} from './use_attachments';

const messages = defineMessages({
  copy: {id: 'mobile.post_info.copy_text', defaultMessage: 'Copy Text'},
  delete: {id: 'post_info.del', defaultMessage: 'Delete'},
  deletedElsewhere: {
    id: 'mobile.edit_post.deleted_elsewhere',
    defaultMessage: 'The message that you were editing was deleted.',
  },
  deletedButKept: {
    id: 'mobile.edit_post.deleted_but_kept',
    defaultMessage: 'The message that you were editing was deleted. Your text is kept in your drafts.',
  },
  deleteQuestion: {
    id: 'mobile.edit_post.delete_question',
    defaultMessage: 'Are you sure you want to delete this Post?',
  },
  deleteTitle: {id: 'mobile.edit_post.delete_title', defaultMessage: 'Confirm Post Delete'},
  failed: {id: 'mobile.edit_post.error', defaultMessage: 'There was a problem editing this message. Please try again.'},
  save: {id: 'mobile.edit_post.save', defaultMessage: 'Save'},
  tooLong: {id: 'mobile.message_length.message_split_left', defaultMessage: 'Message exceeds the character limit'},
});

/** Changes the text and the files of a post that was sent. */
export function EditPost({postId, canDelete, files = []}: PropsOf<typeof Screens.EDIT_POST>) {
  const styles = getStyles(useTheme());
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const [isDone, setIsDone] = useState(false);
  const data = useObservedAll(
    () => ({
      post: observePost(database, postId),
      names: observeMentionNameIndex(database),
      maxPostSize: observeConfigIntValue(database, 'MaxPostSize', MAX_MESSAGE_LENGTH_FALLBACK),
    }),
    [database, postId],
  );
  const post = data?.post?.deleteAt ? undefined : data?.post;
  const finish = () => setIsDone(true);
  const isGone = Boolean(data && !post);
  const isDeletedHere = useRef(false);
  useLeaveWhen(Screens.EDIT_POST, isDone || isGone);
  const typed = useRef<TypedText>(undefined);
  const offerText = useOfferOfText(() => typed.current?.text);
  const tellOfLoss = useLatestCallback(async () => {
    const {current: kept} = typed;
    if (kept && !(await getChannelById(database, kept.place.channelId))) {
      await offerText();
      return;
    }
    showAlert('', intl.formatMessage(kept ? messages.deletedButKept : messages.deletedElsewhere), undefined, {
      opens: 'atOnce',
    });
    if (kept) {
      const unsent = {message: kept.text, files: [], metadata: withMentionPicks(null, kept.picks)};
      await restoreDraft({serverUrl, ...kept.place}, unsent);
    }
  });
  useEffect(() => {
    if (isGone && !isDeletedHere.current) {
      startDetached(tellOfLoss(), 'Keeping the text of a deleted message');
    }
  }, [isGone, tellOfLoss]);
  useAndroidHardwareBackHandler(Screens.EDIT_POST, finish);

  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='edit_post.screen'>
      {data && post && !isDone && (
        <Editor
          {...data}
          post={post}
          canDelete={canDelete}
          files={files}
          typedRef={typed}
          onDelete={() => {
            isDeletedHere.current = true;
          }}
          onDone={finish}
        />
      )}
    </SafeAreaView>
  );
}

/**
 * Offers once to copy the changed text when the user loses the channel or its team. A draft would be of no use: nobody
 * sees those of a channel that they are not in. Mostly all pages close then, before the message is gone from the
 * device.
 */
function useOfferOfText(getText: () => string | undefined) {
  const intl = useIntl();
  const isOffered = useRef(false);
  async function offer() {
    const text = isCopyProtected() || isOffered.current ? undefined : getText();
    isOffered.current = true;
    if (text && (await askYesOrNo(intl, {title: UNSAVED, question: text, yes: messages.copy}))) {
      await setClipboardText(text);
    }
  }
  const onLoss = () => startDetached(offer(), 'Offering the text of an edit');
  useAppEvent(Events.CHANNEL_ARCHIVED, onLoss);
  useAppEvent(Events.LEAVE_CHANNEL, onLoss);
  useAppEvent(Events.LEAVE_TEAM, onLoss);
  useAppEvent(Events.LEFT_CHANNEL, onLoss);
  return offer;
}

/** The changed text, and the draft that gets it if the message is deleted elsewhere meanwhile. */
type TypedText = MarkedText & {place: {channelId: string; rootId: string}};

type EditorProps = {
  post: PostModel;
  canDelete: boolean;
  files: FileInfo[];
  names: MentionNameIndex;
  maxPostSize: number;
  typedRef: RefObject<TypedText | undefined>;
  onDelete: () => void;
  onDone: () => void;
};

function Editor({post, canDelete, files, names, maxPostSize, typedRef, onDelete, onDone}: EditorProps) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const {text, picks, isTextChanged, undoChanges, ...field} = useEditedText(post, names);
  const [failure, setFailure] = useState<{text: string; error: unknown}>();
  const attachments = useAttachments(post, files);
  const isTooLong = text.length > maxPostSize;
  const rewritable = {serverUrl, channelId: post.channelId, rootId: post.rootId, editedPostId: post.id};
  const {isRunning: isRewriting} = useRewriting(rewritable);

  useEffect(() => {
    const place = {channelId: post.channelId, rootId: post.rootId};
    typedRef.current = text.trim() && isTextChanged ? {text, picks, place} : undefined;
  });

  const ask = useFormRequest();
  const [submit, isSaving] = useOneAtATime(async (request: () => Promise<object>) => {
    setFailure(undefined);
    // What is typed after saving by a key is meant for the conversation beneath.
    const placeId = getCurrentThreadId() || post.channelId;
    catchTyping(placeId, {keep: (typed) => addToDraft(serverUrl, placeId, typed)});
    const result = await ask(request);
    return 'error' in result ? setFailure({text, error: result.error}) : onDone();
  });

  async function sendEdit() {
    const fileIds = attachments.idsToSave(await post.files.fetchIds());
    return editPost(serverUrl, post.id, toStoredMentions(text, names, picks), fileIds);
  }

  async function askToDelete() {
    const isConfirmed = await askYesOrNo(intl, {
      title: messages.deleteTitle,
      question: messages.deleteQuestion,
      yes: messages.delete,
      isDestructive: true,
    });
    if (!isConfirmed) {
      undoChanges();
      return;
    }
    onDelete();
    submit(() => deletePost(serverUrl, post));
  }

  const isEmptied = text.trim() === '' && attachments.files.length === 0;
  const isChanged = isTextChanged || attachments.isChanged;
  useHeaderButton({
    text: intl.formatMessage(messages.save),
    disabled: !isChanged || isTooLong || attachments.isUploading || isRewriting || isSaving,
    onPress: () => (isEmptied && canDelete ? askToDelete() : submit(sendEdit)),
    testID: 'edit_post.save.button',
  });

  if (isSaving) {
    return <LoadingView />;
  }
  const warning = attachments.uploadFileError ?? (failure?.text === text ? wordsFor(failure.error, intl) : undefined);
  return (
    <PortalProvider>
      <KeyboardStateProvider>
        {isTooLong ? (
          <PostError errorLine={intl.formatMessage(messages.tooLong)} errorExtra={`${text.length} / ${maxPostSize}`} />
        ) : (
          warning && <PostError errorLine={warning} />
        )}
        <EditPostInput
          post={post}
          text={text}
          picks={picks}
          {...field}
          attachments={attachments}
          rewritable={rewritable}
        />
      </KeyboardStateProvider>
    </PortalProvider>
  );
}

/** The text in the editor. Until the user changes it, it follows changes from other devices. */
function useEditedText(post: PostModel, names: MentionNameIndex) {
  const message = post.messageSource || post.message;
  const stored = toDisplayMentions(message, names);
  const unchanged = toDisplayMentions(edits.useLatest(useServerUrl(), post.id, message), names);
  const [changed, setChanged] = useState<MarkedText>();
  const [cursor, setCursor] = useState(unchanged.text.length);
  const {text, picks} = changed ?? unchanged;
  return {
    text,
    picks,
    isTextChanged: text !== stored.text,
    undoChanges: () => setChanged(undefined),
    cursor,
    setCursor,
    setText: (next: SetStateAction<string>) =>
      setChanged((current = unchanged) =>
        changeMarkedText(current, typeof next === 'function' ? next(current.text) : next, cursor),
      ),
    replaceText: setChanged,
    onMentionPicked: (pick: MentionPick) =>
      setChanged((current = unchanged) => ({...current, picks: [...current.picks, pick]})),
  };
}

/** After a refusal, as of an edit that comes too late, another try would not help. The server's own text says why. */
function wordsFor(error: unknown, intl: IntlShape) {
  return isServerError(error) && !isPassingFailure(error)
    ? getErrorMessage(error, intl)
    : intl.formatMessage(messages.failed);
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: {flex: 1, backgroundColor: theme.centerChannelBg},
}));
