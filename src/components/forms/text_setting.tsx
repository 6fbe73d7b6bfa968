import {TextInput, View, type TextInputProps} from 'react-native';

import {useHeaderPress} from '@/components/header/header_action';
import type {Theme} from '@/constants/themes';
import {changeOpacity, getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {Footer, type FooterProps} from './footer';
import {Label} from './label';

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

export function TextSetting({label, value = '', onChange, optional, keyboardType, testID, ...rest}: Props) {
  const {disabled, disabledText, helpText, errorText, location, ...input} = rest;
  const theme = useTheme();
  const styles = getStyles(theme);
  const pressHeader = useHeaderPress();
  return (
    <View testID={testID}>
      {label ? <Label label={label} optional={optional} testID={testID} /> : null}
      <TextInput
        {...input}
        value={value}
        onChangeText={onChange}
        onSubmitEditing={input.multiline ? undefined : pressHeader}
        editable={!disabled}
        keyboardType={keyboardType === 'url' ? 'default' : keyboardType}
        keyboardAppearance={getKeyboardAppearanceFromTheme(theme)}
        placeholderTextColor={changeOpacity(theme.centerChannelColor, 0.8)}
        autoCapitalize='none'
        autoCorrect={false}
        disableFullscreenUI
        underlineColorAndroid='transparent'
        aria-label={label || input.placeholder}
        style={[styles.input, input.multiline && styles.multiline, disabled && styles.disabled]}
        testID={testID && `${testID}.input`}
      />
      <Footer {...{disabled, disabledText, helpText, errorText, location}} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  input: {
    ...typography('Body', 100),
    minHeight: 42,
    paddingHorizontal: 15,
    paddingVertical: 10,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
    backgroundColor: theme.centerChannelBg,
    color: theme.centerChannelColor,
    outlineOffset: -2,
  },
  multiline: {height: 125, paddingBottom: 13, textAlignVertical: 'top'},
  disabled: {backgroundColor: changeOpacity(theme.centerChannelColor, 0.1)},
}));
