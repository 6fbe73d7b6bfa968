import {useState} from 'react';
import {View} from 'react-native';
import {useAnimatedReaction} from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';
import {scheduleOnRN} from 'react-native-worklets';
import {firstValueFrom} from 'rxjs';

import type {DraftPlace} from '@/actions/local/draft_change';
import {runNoted} from '@/actions/remote/command';
import {isEdgeToEdge} from '@/constants/device';
import {INITIAL_PRIORITY} from '@/constants/draft';
import {type ScreenName, Screens} from '@/constants/screens';
import type {DraftModel} from '@/database/models/draft';
import {KeepFocus} from '@/platform/composer_input';
import {device} from '@/platform/device';
import {RewritingIndicator} from '@/plugins/agents/rewriting_indicator';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {startDetached} from '@/utils/detached';
import {handsRest$} from '@/utils/hands';
import {delay} from '@/utils/promises';

import {MIN_FIELD_HEIGHT, PostInput} from './input/post_input';
import {Typing} from './input/typing';
import {useKeyboardState} from './keyboard/state';
import {DraftInputHeader} from './labels/header';
import {QuickActions} from './quick_actions/quick_actions';
import {SendButton} from './send/send_button';
import type {NewThread} from './send/send_message';
import type {SendSettings} from './send/settings';
import {useHandleSendMessage} from './send/use_handle_send_message';
import {Uploads} from './uploads/uploads';
import {useAddFiles} from './use_add_files';
import {useDraftContent} from './use_draft_content';
import type {DraftText} from './use_draft_text';
import {useOpenSheet} from './use_open_sheet';

type Props = {
  place: DraftPlace;
  draft: DraftModel | undefined;
  text: DraftText;
  settings: SendSettings;
  canShowPostPriority?: boolean;
  location: ScreenName;
  newThread?: NewThread;
  setIsFocused: (isFocused: boolean) => void;
  updatePostInputTop: (top: number) => void;
  testID: string;
};

/** Everything between the list and the lower edge while the user writes. */
export function DraftInput({place, draft, text, settings, newThread, testID, ...props}: Props) {
  const {channelId, rootId} = place;
  const {metadata, files, updatePostPriority, updatePostBoRStatus} = useDraftContent(place, draft, text.picks);
  const {addFiles, wasJustRefused, uploadFileError, canUploadFiles, maxFileCount} = useAddFiles(place, files);
  const {handleSendMessage, canSend, noMentionsError} = useHandleSendMessage({
    place,
    draft: {message: text.value, files, metadata},
    settings,
    newThread,
  });
  const styles = getStyles(useTheme());
  const onHeight = useReportedTop(props.updatePostInputTop);
  const sendNow = () => wasJustRefused() || startDetached(handleSendMessage(), 'Sending a message');
  const showScheduledPostOptions = useOpenSheet(Screens.SCHEDULED_POST_OPTIONS, handleSendMessage);
  const {inputRef} = useKeyboardState();

  function sendEarly(message: string) {
    if (text.value || files.length > 0) {
      return undefined;
    }
    if (message.startsWith('/')) {
      // It would run in a channel that its writer has not seen yet. So it comes into the field for another Enter, once
      // no text can follow that would run as a part of it.
      const command = {message, files: [], metadata: null};
      return runNoted(place, command, () => firstValueFrom(handsRest$).then(() => false));
    }
    text.updateValue(message);
    // `handleSendMessage` sends the text that is drawn, so the new one must be drawn first.
    return delay(0).then(() => handleSendMessage());
  }

  function sendByButton() {
    sendNow();
    // A touch leaves the focus where it is: in the field, or nowhere while the keyboard is closed.
    if (device.hasMouse()) {
      inputRef.current?.focus();
    }
  }

  const priority = {postPriority: metadata.priority ?? INITIAL_PRIORITY, updatePostPriority};
  const burnOnRead = {postBoRConfig: metadata.borConfig, updatePostBoRStatus};

  return (
    <>
      <Typing channelId={channelId} rootId={rootId} />
      <RewritingIndicator rewritable={place} text={text} />
      <KeepFocus style={styles.frame}>
        <View style={styles.box} onLayout={({nativeEvent}) => onHeight(nativeEvent.layout.height)} testID={testID}>
          <DraftInputHeader
            postPriority={metadata.priority}
            postBoRConfig={metadata.borConfig}
            noMentionsError={noMentionsError}
          />
          <PostInput
            place={place}
            text={text}
            settings={settings}
            addFiles={addFiles}
            sendMessage={sendNow}
            sendEarly={sendEarly}
            setIsFocused={props.setIsFocused}
            location={props.location}
            testID={`${testID}.post.input`}
          />
          <Uploads
            channelId={channelId}
            rootId={rootId}
            currentUserId={settings.currentUserId}
            files={files}
            uploadFileError={uploadFileError}
          />
          <View style={styles.actions}>
            <QuickActions
              place={place}
              rewritable={place}
              value={text.value}
              updateValue={text.updateValue}
              fileCount={files.length}
              maxFileCount={maxFileCount}
              canUploadFiles={canUploadFiles}
              addFiles={addFiles}
              priority={props.canShowPostPriority ? priority : undefined}
              burnOnRead={props.location === Screens.CHANNEL ? burnOnRead : undefined}
              testID={`${testID}.quick_actions`}
            />
            <SendButton
              disabled={!canSend || noMentionsError}
              sendMessage={sendByButton}
              showScheduledPostOptions={settings.scheduledPostsEnabled ? showScheduledPostOptions : undefined}
              testID={testID}
            />
          </View>
        </View>
      </KeepFocus>
    </>
  );
}

/** Holds the place of an empty composer, which would push the posts up if it came after them. */
export function ComposerRoom() {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.box}>
      <View style={{height: MIN_FIELD_HEIGHT}} />
      <View style={styles.actions} />
    </View>
  );
}

/** Reports how high the box's upper edge is, also while the keyboard moves it. Returns a setter for its height. */
function useReportedTop(report: (top: number) => void) {
  const {postInputTranslateY} = useKeyboardState().stateContext;
  const {bottom} = useSafeAreaInsets();
  const [height, setHeight] = useState(0);
  useAnimatedReaction(
    () => height + bottom + (isEdgeToEdge ? postInputTranslateY.get() + bottom : 0),
    (top) => scheduleOnRN(report, top),
    [height, bottom, report],
  );
  return setHeight;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  frame: {flexShrink: 1},
  box: {
    flexShrink: 1,
    paddingTop: 7,
    borderWidth: 1,
    borderBottomWidth: 0,
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
    backgroundColor: theme.centerChannelBg,
  },
  actions: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    height: 52,
    paddingHorizontal: 8,
  },
}));
