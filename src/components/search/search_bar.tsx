import {useImperativeHandle, useRef, useState, type Ref} from 'react';
import {useIntl} from 'react-intl';
import {
  StyleSheet,
  TextInput,
  View,
  type StyleProp,
  type TextInputProps,
  type TextStyle,
  type ViewStyle,
} from 'react-native';

import {TouchFeedback, type TouchFeedbackProps} from '@/components/press/touch_feedback';
import {Loading} from '@/components/states/loading';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {readableWidth, SEARCH_INPUT_HEIGHT} from '@/constants/view';
import {device} from '@/platform/device';
import {keyboard} from '@/platform/keyboard';
import {changeOpacity, getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {useGivenState} from '@/utils/hooks/use_given_state';

export type SearchRef = {
  focus: () => void;
  blur: () => void;
  clear: () => void;
  cancel: () => void;
  setCaretPosition: (selection: {start: number; end: number}) => void;
};

export type SearchBarProps = Omit<TextInputProps, 'style'> & {
  /** Called after `onChangeText('')`. */
  onClear?: () => void;
  /** Called when the search is cancelled. The text is emptied without a call of `onChangeText`. */
  onCancel?: () => void;
  cancelButtonTitle?: string;
  showLoading?: boolean;
  /** The colour of the text. Icons, placeholder and background use shades of it. */
  color?: string;
  containerStyle?: StyleProp<ViewStyle>;
  inputContainerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  ref?: Ref<SearchRef>;
};

export function SearchBar({
  value,
  defaultValue,
  onClear,
  onCancel,
  cancelButtonTitle,
  showLoading,
  // With a mouse, no keyboard comes up and covers the list, so the user can type at once.
  autoFocus = device.hasMouse(),
  color: ownColor,
  containerStyle,
  inputContainerStyle,
  inputStyle,
  ref,
  testID = 'search_bar',
  ...props
}: SearchBarProps) {
  const intl = useIntl();
  const theme = useTheme();
  const input = useRef<TextInput>(null);
  const [text, setText] = useGivenState(defaultValue || value || '');
  const [isFocused, setIsFocused] = useState(false);

  function change(newText: string) {
    setText(newText);
    props.onChangeText?.(newText);
  }

  function clear() {
    change('');
    onClear?.();
  }

  function cancel() {
    input.current?.blur();
    startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
    setText('');
    onCancel?.();
  }

  const focus = () => input.current?.focus();
  useImperativeHandle(ref, () => ({
    focus,
    blur: () => input.current?.blur(),
    clear,
    cancel,
    setCaretPosition: ({start, end}) => input.current && setSelection(input.current, start, end),
  }));

  const color = ownColor ?? theme.centerChannelColor;
  const faint = changeOpacity(color, 0.8);
  const ring = isFocused && device.hasMouse() && {boxShadow: `inset 0 0 0 1px ${faint}`};
  const placeholder = props.placeholder ?? intl.formatMessage({id: 'search_bar.search', defaultMessage: 'Search'});
  return (
    <View style={containerStyle}>
      <View
        style={[styles.row, readableWidth(), {backgroundColor: changeOpacity(color, 0.12)}, ring, inputContainerStyle]}
      >
        {text || (isFocused && !device.hasMouse()) ? (
          <FieldButton
            icon='arrow-left'
            color={faint}
            onPress={cancel}
            // The button goes when Tab takes the focus from an empty field, so Tab passes it by.
            tabIndex={text ? 0 : -1}
            accessibilityLabel={
              cancelButtonTitle ?? intl.formatMessage({id: 'mobile.post.cancel', defaultMessage: 'Cancel'})
            }
            testID={`${testID}.search.cancel.button`}
          />
        ) : (
          <FieldButton icon='magnify' color={faint} onPress={focus} tabIndex={-1} aria-hidden />
        )}
        <TextInput
          role='searchbox'
          aria-label={placeholder}
          autoFocus={autoFocus}
          autoCapitalize='none'
          autoCorrect={false}
          disableFullscreenUI
          keyboardAppearance={getKeyboardAppearanceFromTheme(theme)}
          placeholderTextColor={faint}
          selectionColor={changeOpacity(color, 0.24)}
          cursorColor={color}
          {...props}
          ref={input}
          value={text}
          placeholder={placeholder}
          returnKeyType='search'
          onChangeText={change}
          onFocus={(event) => {
            setIsFocused(true);
            props.onFocus?.(event);
          }}
          onBlur={(event) => {
            setIsFocused(false);
            props.onBlur?.(event);
          }}
          style={[styles.input, {color}, inputStyle]}
          testID={`${testID}.search.input`}
        />
        {showLoading && <Loading color={faint} containerStyle={styles.loading} />}
        {Boolean(text) && (
          <FieldButton
            icon='close'
            color={faint}
            onPress={clear}
            accessibilityLabel={intl.formatMessage({id: 'search_bar.clear', defaultMessage: 'Clear search'})}
            testID={`${testID}.search.clear.button`}
          />
        )}
      </View>
    </View>
  );
}

/** In a browser, the field is an element of the page, which has another method for this. */
function setSelection(
  input: TextInput & Partial<{setSelectionRange: TextInput['setSelection']}>,
  start: number,
  end: number,
) {
  (input.setSelectionRange ?? input.setSelection).call(input, start, end);
}

/** Without this, a mouse press on the button would take the focus from the field, and the button could vanish. */
const KEEP_FOCUS = {onMouseDown: (event: {preventDefault(): void}) => event.preventDefault()};

function FieldButton({icon, color, ...props}: TouchFeedbackProps & {icon: IconName; color: string}) {
  return (
    <TouchFeedback litOnHover {...KEEP_FOCUS} {...props} style={styles.button}>
      <VimbraIcon name={icon} color={color} />
    </TouchFeedback>
  );
}

const styles = StyleSheet.create({
  row: {height: SEARCH_INPUT_HEIGHT, flexDirection: 'row', alignItems: 'center', borderRadius: 8},
  button: {padding: 8, borderRadius: 8},
  input: {
    ...typography('Body', 200),
    lineHeight: undefined,
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    padding: 0,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  loading: {marginHorizontal: 8},
});
