import {View, type TextInputProps} from 'react-native';

import {FloatingTextInput} from '@/components/floating_text_input';

import {describedBy} from './described_by';
import {Footer, type FooterProps} from './footer';
import {useFieldName} from './label';

type Props = FooterProps &
  Pick<
    TextInputProps,
    'value' | 'placeholder' | 'maxLength' | 'multiline' | 'keyboardType' | 'secureTextEntry' | 'textContentType'
  > & {
    label?: string;
    onChange: (text: string) => void;
    optional?: boolean;
    testID?: string;
  };

/** The usual text field, with markdown beneath it. */
export function TextSetting({label = '', value = '', onChange, optional, keyboardType, testID, ...rest}: Props) {
  const {disabled, disabledText, helpText, errorText, errorId, location, ...input} = rest;
  return (
    <View testID={testID}>
      <FloatingTextInput
        {...input}
        {...describedBy(rest)}
        label={useFieldName(label, optional)}
        aria-label={label || input.placeholder}
        value={value}
        onChangeText={onChange}
        editable={!disabled}
        keyboardType={keyboardType === 'url' ? 'default' : keyboardType}
        rawInput
        disableFullscreenUI
        // A blank error colours the box. The footer shows the text.
        error={errorText && ' '}
        testID={testID && `${testID}.input`}
      />
      <Footer {...{disabled, disabledText, helpText, errorText, errorId, location}} />
    </View>
  );
}
