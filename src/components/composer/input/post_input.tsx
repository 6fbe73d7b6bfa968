import {useRef} from 'react';
import {useIntl} from 'react-intl';
import Animated, {Easing, useAnimatedStyle, withRepeat, withSequence, withTiming} from 'react-native-reanimated';

import type {DraftPlace} from '@/actions/local/draft_change';
import {updateDraftMarkdownImageMetadata} from '@/actions/local/draft_images';
import {MAX_CHANNEL_NAME_LENGTH} from '@/constants/channel';
import {Events} from '@/constants/events';
import {type ScreenName, Screens} from '@/constants/screens';
import {useIsMeant} from '@/managers/navigation/store';
import {ComposerInput, type PastedFiles} from '@/platform/composer_input';
import {device, useIsTablet} from '@/platform/device';
import {keyboard} from '@/platform/keyboard';
import {useRewriting} from '@/plugins/agents/rewriting';
import {dimmedColor, getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';
import type {FileInfo} from '@/types/file';
import {useIsCopyProtected} from '@/utils/copy_protection';
import {startDetached} from '@/utils/detached';
import {extractFileInfo} from '@/utils/file/upload';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useListener} from '@/utils/hooks/use_listener';
import {shortenText} from '@/utils/text';

import {useKeyboardState} from '../keyboard/state';
import {useSharedCursor} from '../keyboard/use_shared_cursor';
import {alertMessageTooLong, showPasteFilesErrorDialog} from '../send/alerts';
import type {SendSettings} from '../send/settings';
import type {DraftText} from '../use_draft_text';
import {useTypingNotice} from './use_typing_notice';

type Props = {
  place: DraftPlace;
  text: DraftText;
  settings: SendSettings;
  addFiles: (files: FileInfo[]) => void;
  sendMessage: () => void;
  /** See `ComposerInputProps`. */
  sendEarly: (message: string) => Promise<unknown> | undefined;
  setIsFocused: (isFocused: boolean) => void;
  location: ScreenName;
  /** Also the field's native id. */
  testID: string;
};

export const MIN_FIELD_HEIGHT = 30;

/** The composer's text field. */
export function PostInput({place, text, settings, sendMessage, location, testID, ...props}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const {inputRef, stateMachine, showInputAccessoryView, enabled: isOnTop} = useKeyboardState();
  const {isRunning: isRewriting} = useRewriting(place);
  const tellTyping = useTypingNotice(place, settings.membersCount);
  const checkLength = useLengthAlert(settings.maxMessageLength);
  useSharedCursor(text);
  useHardwareKeys(text, sendMessage);
  useTextFromOtherScreens(location, text);

  function takeFiles({failed, files}: PastedFiles) {
    if (failed) {
      showPasteFilesErrorDialog(intl);
    }
    props.addFiles(extractFileInfo(files));
  }

  const placeholder = place.rootId
    ? intl.formatMessage({id: 'create_post.thread_reply', defaultMessage: 'Reply to this thread...'})
    : intl.formatMessage(
        {id: 'create_post.write', defaultMessage: 'Write to {channelDisplayName}'},
        {channelDisplayName: shortenText(settings.channel?.displayName ?? '', MAX_CHANNEL_NAME_LENGTH)},
      );

  return (
    <Animated.View style={[getStyles(theme).room, usePulse(isRewriting)]}>
      <ComposerInput
        ref={inputRef}
        value={text.value}
        onChangeText={(value) => {
          text.updateValue(value);
          checkLength(value);
          tellTyping(value);
        }}
        // On a touch screen the emoji picker writes at the cursor that the field had when it opened.
        onSelectionChange={(end) => (device.hasMouse() || !showInputAccessoryView) && text.updateCursorPosition(end)}
        onFocus={() => {
          props.setIsFocused(true);
          stateMachine.onUserFocusInput();
        }}
        onBlur={() => {
          startDetached(updateDraftMarkdownImageMetadata(place, text.value), 'Measuring the pictures of a draft');
          props.setIsFocused(false);
        }}
        // A composer that is not on top can have the focus, too: that of a channel with a thread beside it.
        onEnter={sendMessage}
        sendEarly={props.sendEarly}
        onPasteFiles={takeFiles}
        allowCopyPaste={!useIsCopyProtected()}
        wantsFocus={isOnTop}
        placeId={place.rootId || place.channelId}
        editable={!isRewriting}
        placeholder={placeholder}
        placeholderColor={dimmedColor(theme)}
        keyboardAppearance={getKeyboardAppearanceFromTheme(theme)}
        minHeight={MIN_FIELD_HEIGHT}
        maxHeight={useIsTablet() ? 150 : 88}
        style={getStyles(theme).field}
        nativeID={testID}
        testID={testID}
      />
    </Animated.View>
  );
}

/** Warns once each time that the text grows past the limit. */
function useLengthAlert(max: number) {
  const intl = useIntl();
  const wasTooLong = useRef(false);
  return (value: string) => {
    const count = value.trim().length;
    if (count > max && !wasTooLong.current) {
      alertMessageTooLong(intl, count, max);
    }
    wasTooLong.current = count > max;
  };
}

/** Only the top composer acts on the keys: all that are mounted hear them, also a channel's under an open thread. */
function useHardwareKeys({cursorPosition, updateValue, updateCursorPosition}: DraftText, sendMessage: () => void) {
  const isOnTop = useKeyboardState().enabled;
  useListener(keyboard.onKeyCommand, (key) => {
    if (isOnTop && key === 'enter') {
      sendMessage();
    } else if (isOnTop && key === 'shift-enter') {
      updateValue((value) => `${value.slice(0, cursorPosition)}\n${value.slice(cursorPosition)}`);
      updateCursorPosition(cursorPosition + 1);
    }
  });
}

/** Adds what another screen sends, such as a mention from somebody's profile. */
function useTextFromOtherScreens(ownLocation: ScreenName, {value, ...setters}: DraftText) {
  const {inputRef} = useKeyboardState();
  // Senders tell only a channel from a thread, so every other composer counts as that of a thread.
  const isMeant = useIsMeant(ownLocation === Screens.CHANNEL ? Screens.CHANNEL : Screens.THREAD);
  useAppEvent(Events.SEND_TO_POST_DRAFT, ({location, text, mentionPick}) => {
    if (!isMeant(location)) {
      return;
    }
    const longer = value ? `${value} ${text} ` : `${text} `;
    setters.updateValue(longer);
    if (mentionPick) {
      setters.addPick({...mentionPick, start: longer.length - text.length - 1});
    }
    inputRef.current?.focus();
    inputRef.current?.setSelection(longer.length, longer.length);
    setters.updateCursorPosition(longer.length);
  });
}

function usePulse(isPulsing: boolean) {
  return useAnimatedStyle(() => {
    const half = {duration: 400, easing: Easing.inOut(Easing.ease)};
    return {
      opacity: isPulsing
        ? withRepeat(withSequence(withTiming(0.5, half), withTiming(1, half)), -1)
        : withTiming(1, {duration: 200}),
    };
  });
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  // In a low window the text, which scrolls, gives way before the files below it.
  room: {flexShrink: 9, minHeight: MIN_FIELD_HEIGHT},
  field: {
    ...typography('Body', 200),
    ...textSize(15, 20),
    paddingHorizontal: 12,
    paddingTop: 8,
    paddingBottom: 2,
    color: theme.centerChannelColor,
  },
}));
