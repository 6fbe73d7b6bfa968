import {useEffect, useMemo, useState} from 'react';
import {useSafeAreaInsets} from 'react-native-safe-area-context';
import {map} from 'rxjs';

import type {DraftPlace} from '@/actions/local/draft_change';
import type {HeldText} from '@/actions/local/draft_text';
import type {ScreenName} from '@/constants/screens';
import {aroundText} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import type {DraftModel} from '@/database/models/draft';
import {observeDraft} from '@/database/queries/draft';
import {useServer} from '@/database/server_context';
import {openComposers} from '@/managers/snack_bar';
import {beginWriting} from '@/managers/writing';
import {refuseTyping} from '@/platform/composer_input';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';
import {createStore, type Store} from '@/utils/store';

import {Autocomplete} from './autocomplete/autocomplete';
import {ComposerRoom, DraftInput} from './draft_input';
import {Archived} from './notices/archived';
import {ReadOnlyChannel} from './notices/read_only';
import type {NewThread} from './send/send_message';
import {observeSendSettings, type SendSettings} from './send/settings';
import {type DraftText, useDraftText, useHeldText} from './use_draft_text';
import {observeWriteAccess} from './write_access';

type Props = {
  channelId: string;
  rootId?: string;
  /** The height of the area with the list and the composer. On the channel screen the header covers a part of it. */
  containerHeight: number;
  isChannelScreen: boolean;
  canShowPostPriority?: boolean;
  location: ScreenName;
  /** Given if the composer's first message begins a thread. The composer gets its `rootId` only then. */
  newThread?: NewThread;
  /** The portal host in which the suggestions are drawn. */
  portalName: string;
  testID: string;
};

/** The suggestions overlap the composer's upper edge by this much. */
const SUGGESTIONS_OVERLAP = 5;
/** A heading and the first suggestion. */
const LEAST_SUGGESTIONS = aroundText(84);

/** The composer of a channel or thread, or in its place the reason why the user cannot write there. */
export function PostDraft({channelId, rootId = '', ...props}: Props) {
  const {serverUrl, database} = useServer();
  const place = useMemo(() => ({serverUrl, channelId, rootId}), [serverUrl, channelId, rootId]);
  const access = useObserved(
    () => observeWriteAccess(serverUrl, database, channelId),
    [serverUrl, database, channelId],
  );
  const settings = useObserved(() => observeSendSettings(database, channelId), [database, channelId]);
  const stored = useObserved(
    () => observeDraft(database, channelId, rootId).pipe(map((draft) => ({draft}))),
    [database, channelId, rootId],
  );

  const isClosed = access !== undefined && access !== 'unknown' && access !== 'open';
  useEffect(() => (isClosed ? refuseTyping(rootId || channelId) : undefined), [isClosed, channelId, rootId]);

  if (access === 'archived' || access === 'deactivated') {
    const deactivated = access === 'deactivated';
    return <Archived deactivated={deactivated} location={props.location} testID={`${props.testID}.archived`} />;
  }
  if (access === 'readOnly') {
    return <ReadOnlyChannel testID={`${props.testID}.read_only`} />;
  }
  if (access !== 'open' || !settings || !(stored || props.newThread)) {
    return <ComposerRoom />;
  }
  // A new thread's id is not part of the key, so that the field keeps its focus and text when the thread begins.
  const key = `${serverUrl} ${channelId} ${props.newThread ? '' : rootId}`;
  return <StoredComposer key={key} place={place} {...props} settings={settings} draft={stored?.draft} />;
}

type StoredProps = Omit<Props, 'channelId' | 'rootId'> & {
  place: DraftPlace;
  draft: DraftModel | undefined;
  settings: SendSettings;
};

function StoredComposer(props: StoredProps) {
  const heldText = useHeldText(props.place);
  // The place comes with the text, so that both change at once when a thread begins.
  return heldText ? <Composer {...props} place={heldText.place} heldText={heldText} /> : <ComposerRoom />;
}

type ComposerProps = StoredProps & {heldText: HeldText};

function Composer({heldText, containerHeight, isChannelScreen, portalName, ...props}: ComposerProps) {
  const {place, draft, location} = props;
  const text = useDraftText(heldText);
  useBegunDraft(place, !draft && !text.value);
  const [field] = useState(createField);
  useEffect(() => {
    const own = {location, top: field.top.get};
    openComposers.add(own);
    return () => {
      openComposers.delete(own);
    };
  }, [location, field]);
  return (
    <>
      <DraftInput {...props} text={text} setIsFocused={field.isFocused.set} updatePostInputTop={field.top.set} />
      <Suggestions
        field={field}
        text={text}
        place={place}
        hasFiles={Boolean(draft?.files.length)}
        containerHeight={containerHeight}
        isChannelScreen={isChannelScreen}
        portalName={portalName}
      />
    </>
  );
}

/**
 * Notes a draft that begins in this composer, while it was empty. It is counted in the channel list only once the
 * composer is left. One that was there before is always counted.
 */
function useBegunDraft(place: DraftPlace, isEmpty: boolean) {
  const [wasEmpty, setWasEmpty] = useState(isEmpty);
  if (isEmpty && !wasEmpty) {
    setWasEmpty(true);
  }
  useEffect(() => (wasEmpty ? beginWriting(place) : undefined), [wasEmpty, place]);
}

/** The field's focus and position. They are stores, so that only the suggestions are drawn again when they change. */
type Field = {isFocused: Store<boolean>; top: Store<number>};

function createField(): Field {
  return {isFocused: createStore(false), top: createStore(0)};
}

type SuggestionsProps = Pick<Props, 'containerHeight' | 'isChannelScreen' | 'portalName'> & {
  field: Field;
  text: DraftText;
  place: DraftPlace;
  hasFiles: boolean;
};

function Suggestions({field, text, place, hasFiles, containerHeight, isChannelScreen, portalName}: SuggestionsProps) {
  const isFocused = field.isFocused.useValue();
  const headerHeight = useDefaultHeaderHeight();
  const bottom = field.top.useValue() - useSafeAreaInsets().bottom - SUGGESTIONS_OVERLAP;
  const wholeRoom = containerHeight - bottom;
  const roomBelowHeader = wholeRoom - (isChannelScreen ? headerHeight : 0);
  // In a low window the suggestions cover the header.
  const room = roomBelowHeader < LEAST_SUGGESTIONS ? wholeRoom : roomBelowHeader;

  return (
    isFocused && (
      <Autocomplete
        position={bottom}
        availableSpace={room}
        channelId={place.channelId}
        rootId={place.rootId}
        value={text.value}
        cursorPosition={text.cursorPosition}
        updateValue={text.updateValue}
        picks={text.picks}
        shouldDirectlyReact={!hasFiles}
        portalName={portalName}
        onMentionPicked={text.addPick}
      />
    )
  );
}
