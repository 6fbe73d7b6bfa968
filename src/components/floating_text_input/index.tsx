import {useId, useImperativeHandle, useRef, useState, type ReactNode, type Ref} from 'react';
import {TextInput, type TextInputProps} from 'react-native';

import {describedBy} from '@/components/forms/described_by';
import {useFormField} from '@/components/header/header_action';
import type {Theme} from '@/constants/themes';
import {aroundText} from '@/constants/view';
import {dimmedColor, getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useCaretAtEnd} from '@/utils/hooks/use_caret_at_end';

import {FloatingInputContainer} from './floating_input_container';

export type FloatingTextInputRef = {focus(): void; blur(): void; isFocused(): boolean};

export type FloatingTextInputProps = TextInputProps & {
  ref?: Ref<FloatingTextInputRef>;
  /** Instead of the theme in force. */
  theme?: Theme;
  label?: string;
  error?: string;
  hideErrorIcon?: boolean;
  helpText?: string;
  multilineInputHeight?: number;
  /** Drawn inside the box, after the text. */
  endAdornment?: ReactNode;
  /** For addresses, secrets and codes: nothing is corrected or capitalised. */
  rawInput?: boolean;
};

const SINGLE_LINE_HEIGHT = 48;
const MULTILINE_MARGIN = 20;
const RAW_INPUT = {autoCorrect: false, autoCapitalize: 'none'} as const;

export function FloatingTextInput({
  ref,
  theme: ownTheme,
  label = '',
  error,
  hideErrorIcon,
  helpText,
  multilineInputHeight = 100,
  endAdornment,
  rawInput,
  onLayout,
  ...props
}: FloatingTextInputProps) {
  const themeInForce = useTheme();
  const theme = ownTheme ?? themeInForce;
  const styles = getStyles(theme);
  const input = useRef<TextInput>(null);
  const errorId = useId();
  const [focused, setFocused] = useState(false);
  const goOn = useFormField(() => input.current?.focus());
  useCaretAtEnd(input, props);

  useImperativeHandle(
    ref,
    () => ({
      focus: () => input.current?.focus(),
      blur: () => input.current?.blur(),
      isFocused: () => input.current?.isFocused() ?? false,
    }),
    [],
  );

  return (
    <FloatingInputContainer
      {...{theme, label, error, errorId, hideErrorIcon, helpText, focused, onLayout}}
      hasValue={Boolean(props.value)}
      focusedLabel={focused || Boolean(props.placeholder)}
      defaultHeight={props.multiline ? multilineInputHeight : SINGLE_LINE_HEIGHT}
      editable={props.editable}
      focus={() => input.current?.focus()}
      testID={props.testID ?? 'floating-text-input-label'}
    >
      <TextInput
        aria-label={label || undefined}
        aria-invalid={Boolean(error)}
        {...describedBy({errorText: error, errorId})}
        placeholderTextColor={dimmedColor(theme)}
        keyboardAppearance={getKeyboardAppearanceFromTheme(theme)}
        underlineColorAndroid='transparent'
        {...(rawInput && RAW_INPUT)}
        onSubmitEditing={props.multiline ? undefined : goOn}
        {...props}
        ref={input}
        style={[
          styles.input,
          props.multiline && {height: aroundText(multilineInputHeight - MULTILINE_MARGIN)},
          props.style,
        ]}
        onFocus={(event) => onExecution(event, () => setFocused(true), props.onFocus)}
        onBlur={(event) => onExecution(event, () => setFocused(false), props.onBlur)}
      />
      {endAdornment}
    </FloatingInputContainer>
  );
}

/** A field's own step comes before its owner's handler. */
function onExecution<Event>(event: Event, ownStep?: () => void, handler?: (event: Event) => void): void {
  ownStep?.();
  handler?.(event);
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  input: {
    ...typography('Body', 200),
    lineHeight: undefined,
    flex: 1,
    minWidth: 0,
    padding: 0,
    textAlignVertical: 'top',
    color: theme.centerChannelColor,
    // The box shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
}));
