import {useState} from 'react';
import {View} from 'react-native';
import {useAnimatedReaction} from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';
import {scheduleOnRN} from 'react-native-worklets';

import {updateDraftBoRConfig, updateDraftPriority} from '@/actions/local/draft';
import {isEdgeToEdge} from '@/constants/device';
import {INITIAL_PRIORITY} from '@/constants/post_draft';
import {Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {setCallback} from '@/managers/navigation/callbacks';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {KeepFocus} from '@/platform/composer_input';
import {RewritingIndicator} from '@/plugins/agents/rewrite';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import type {DraftMetadata} from '@/types/draft';
import type {FileInfo} from '@/types/file';
import {startDetached} from '@/utils/detached';

import type {DraftHandlerProps} from './draft_handler';
import {PostInput} from './input/post_input';
import {Typing} from './input/typing';
import {useKeyboardState} from './keyboard/state';
import {DraftInputHeader} from './labels/header';
import {QuickActions} from './quick_actions/quick_actions';
import {SendButton} from './send/send_button';
import type {Sending} from './send/use_handle_send_message';
import {Uploads} from './uploads/uploads';
import type {Attaching} from './use_add_files';

type Props = Omit<DraftHandlerProps, 'draft' | 'onPostCreated'> &
  Attaching &
  Sending & {files: FileInfo[]; metadata: DraftMetadata | null};

/** Everything between the list and the lower edge while the user writes. */
export function DraftInput({place, text, settings, files, metadata, handleSendMessage, testID, ...props}: Props) {
  const {serverUrl, channelId, rootId} = place;
  const styles = getStyles(useTheme());
  const {inputRef, blurAndDismissKeyboard} = useKeyboardState();
  const onHeight = useReportedTop(props.updatePostInputTop);
  const chosen = {postPriority: metadata?.priority ?? INITIAL_PRIORITY, postBoRConfig: metadata?.borConfig};
  const sendNow = () => startDetached(handleSendMessage(), 'Sending a message');

  async function showScheduledPostOptions() {
    await blurAndDismissKeyboard();
    setCallback(handleSendMessage);
    navigateToScreen(Screens.SCHEDULED_POST_OPTIONS);
  }

  return (
    <>
      <RewritingIndicator />
      <Typing channelId={channelId} rootId={rootId} />
      <KeepFocus>
        <View style={styles.box} onLayout={({nativeEvent}) => onHeight(nativeEvent.layout.height)} testID={testID}>
          <DraftInputHeader {...chosen} noMentionsError={props.noMentionsError} />
          <PostInput
            place={place}
            text={text}
            settings={settings}
            addFiles={props.addFiles}
            sendMessage={sendNow}
            setIsFocused={props.setIsFocused}
            testID={`${testID}.post.input`}
          />
          <Uploads
            channelId={channelId}
            rootId={rootId}
            currentUserId={settings.currentUserId}
            files={files}
            uploadFileError={props.uploadFileError}
          />
          <View style={styles.actions}>
            <QuickActions
              {...chosen}
              value={text.value}
              updateValue={text.updateValue}
              focus={() => inputRef.current?.focus()}
              fileCount={files.length}
              maxFileCount={props.maxFileCount}
              canUploadFiles={props.canUploadFiles}
              addFiles={props.addFiles}
              canShowPostPriority={props.canShowPostPriority}
              updatePostPriority={(priority) =>
                startDetached(updateDraftPriority(serverUrl, channelId, rootId, priority), 'Storing a priority')
              }
              updatePostBoRStatus={(config) =>
                startDetached(updateDraftBoRConfig(serverUrl, channelId, rootId, config), 'Storing a burn time')
              }
              location={props.location}
              testID={`${testID}.quick_actions`}
            />
            <SendButton
              disabled={!props.canSend || props.noMentionsError}
              sendMessage={sendNow}
              scheduledPostEnabled={settings.scheduledPostsEnabled}
              showScheduledPostOptions={() => startDetached(showScheduledPostOptions(), 'Opening the scheduling')}
              testID={testID}
            />
          </View>
        </View>
      </KeepFocus>
    </>
  );
}

/** Reports how high the box's upper edge stands, also while it rides on the keyboard. Takes the box's height. */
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

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  box: {
    paddingTop: 7,
    borderWidth: 1,
    borderBottomWidth: 0,
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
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
