/*
 * Edits one slash command and hands it to the screen that asked for it. `EditCommand` owns the
 * text and the Save button, while `CommandForm` lays out the field with its suggestions below.
 * Typed text and chosen suggestions both come back through the same `edit` function, so the rule
 * about leading slashes holds for both. Nothing is handed over until Save is pressed.
 */
import {useRef, useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {Autocomplete} from '@/components/composer/autocomplete/autocomplete';
import {FloatingTextInput} from '@/components/floating_text_input';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {Screens} from '@/constants/screens';
import {PAGE_COLUMN} from '@/constants/view';
import {useClose} from '@/managers/navigation/back';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {useKeyboardOverlap} from '@/platform/keyboard';
import {startDetached} from '@/utils/detached';

/** The space above the field. */
const TOP = 32;
/** The space between the field and its suggestions. */
const GAP = 4;

/**
 * Defined outside the component, so the suggestions get the same object at each render.
 */
const COMMANDS_ONLY = {user: false, channel: false, emoji: false, slash: true};

/** Writes the slash command that a task can run. */
export function EditCommand({savedCommand, channelId}: PropsOf<typeof Screens.TACTORA_EDIT_COMMAND>) {
  const intl = useIntl();
  const change = useCallbackScreen(Screens.TACTORA_EDIT_COMMAND);
  const close = useClose();
  // With `||`, an empty saved command also starts as a slash, not just a missing one.
  const [command, setCommand] = useState(savedCommand || '/');

  useHeaderButton({
    text: intl.formatMessage({id: 'tactoras.edit_command.save.button', defaultMessage: 'Save'}),
    disabled: command === savedCommand,
    // The command is handed over first, and closing follows without being awaited. If there is no
    // callback, the press only closes the screen.
    onPress() {
      change?.(command);
      startDetached(close(), 'Closing a form');
    },
    testID: 'tactoras.edit_command.save.button',
  });
  // The field begins with a slash, and many type or paste one of their own.
  const edit = (text: string) => setCommand(text.replace(/^\/+/, '/'));
  // `edit` turns "//away" into "/away". Text without a leading slash passes unchanged, so the
  // field can also be emptied.
  return <CommandForm command={command} onCommandChange={edit} channelId={channelId} />;
}

type FormProps = {command: string; onCommandChange: (command: string) => void; channelId: string};

/**
 * The suggestions need their place and height as numbers, so the column and the field are measured
 * at layout and the keyboard's overlap is subtracted.
 */
function CommandForm({command, onCommandChange, channelId}: FormProps) {
  const intl = useIntl();
  const area = useRef<View>(null);
  const overlap = useKeyboardOverlap(area);
  // Both heights are 0 until the first layout. The available space would then be negative, which
  // is why it is cut off at 0.
  const [areaHeight, setAreaHeight] = useState(0);
  const [fieldHeight, setFieldHeight] = useState(0);
  // For a field 56 high, this is 32 + 56 + 4 = 92. In an area of 600 with an overlap of 250, the
  // suggestions get 600 - 250 - 92 - 4 = 254, which leaves a gap below them too.
  const position = TOP + fieldHeight + GAP;
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='tactoras.edit_command.form'>
      <View ref={area} onLayout={({nativeEvent}) => setAreaHeight(nativeEvent.layout.height)} style={styles.column}>
        <View onLayout={({nativeEvent}) => setFieldHeight(nativeEvent.layout.height)}>
          <FloatingTextInput
            label={intl.formatMessage({id: 'tactoras.edit_command.label', defaultMessage: 'Command'})}
            placeholder={intl.formatMessage({
              id: 'tactoras.edit_command.placeholder',
              defaultMessage: 'Type a command here',
            })}
            value={command}
            onChangeText={onCommandChange}
            autoFocus
            rawInput
            disableFullscreenUI
            hideErrorIcon
            testID='tactoras.edit_command.input'
          />
        </View>
        <Autocomplete
          value={command}
          cursorPosition={command.length}
          updateValue={onCommandChange}
          channelId={channelId}
          autocompleteProviders={COMMANDS_ONLY}
          // The server runs the command, and does not know the commands of apps.
          withoutApps
          growDown
          useAllAvailableSpace
          position={position}
          availableSpace={Math.max(0, areaHeight - overlap - position - GAP)}
          containerStyle={styles.suggestions}
        />
      </View>
    </SafeAreaView>
  );
}

/**
 * The column's top padding and `position` both use `TOP`. If only one of them changed, the
 * suggestions would cover the field or drift away from it.
 */
const styles = StyleSheet.create({
  screen: {flex: 1},
  column: {...PAGE_COLUMN, flex: 1, paddingTop: TOP},
  suggestions: {left: PAGE_COLUMN.paddingHorizontal, right: PAGE_COLUMN.paddingHorizontal},
});
