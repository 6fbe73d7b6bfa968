import type {TextInputProps} from 'react-native';

import type {ComposerInputProps} from '.';

/** The settings of the text field that are the same in every build. */
export function fieldProps(props: Omit<ComposerInputProps, 'ref'>): TextInputProps {
  const {value, editable, placeholder, keyboardAppearance, minHeight, maxHeight, nativeID, testID} = props;
  return {
    value,
    editable,
    placeholder,
    keyboardAppearance,
    nativeID,
    testID,
    'aria-label': placeholder,
    placeholderTextColor: props.placeholderColor,
    multiline: true,
    autoCapitalize: 'sentences',
    autoComplete: 'off',
    onFocus: () => props.onFocus(),
    onBlur: () => props.onBlur(),
    style: [{minHeight, maxHeight, outlineStyle: 'solid', outlineWidth: 0}, props.style],
  };
}
