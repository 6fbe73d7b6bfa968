import {StyleSheet, Text} from 'react-native';

import {FloatingInputContainer} from '@/components/floating_text_input/floating_input_container';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

import {VimbraIcon} from '../vimbra_icon';
import {type SelectorProps, useSelector} from './use_selector';

type Props = SelectorProps & {label: string; disabled?: boolean; testID?: string};

/** The drop-down field among fields with floating labels. The choosing happens on a screen of its own. */
export function FloatingSelector({label, disabled = false, testID, ...selection}: Props) {
  const theme = useTheme();
  const {text, open} = useSelector(selection);
  const faded = dimmedColor(theme);
  return (
    <FloatingInputContainer
      theme={theme}
      label={label}
      hasValue={Boolean(text)}
      defaultHeight={48}
      focused={false}
      focusedLabel={Boolean(selection.placeholder)}
      focus={open}
      role='button'
      editable={!disabled}
      testID={testID}
    >
      <Text
        numberOfLines={1}
        style={[styles.text, {color: text ? theme.centerChannelColor : faded}, disabled && styles.disabled]}
        testID={testID && `${testID}.value`}
      >
        {text || selection.placeholder}
      </Text>
      <VimbraIcon name='chevron-down' size={20} color={faded} style={disabled && styles.disabled} />
    </FloatingInputContainer>
  );
}

const styles = StyleSheet.create({
  text: {...typography('Body', 200), flex: 1},
  disabled: {opacity: 0.5},
});
