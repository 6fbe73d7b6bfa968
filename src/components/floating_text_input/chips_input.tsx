import {useRef, useState} from 'react';
import {TextInput} from 'react-native';

import {getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {CHIP_HEIGHT} from '../chips/base_chip';
import {SelectedChip} from '../chips/selected_chip';
import {FloatingInputContainer} from './floating_input_container';

type Props = {
  label: string;
  helpText?: string;
  chips: string[];
  onChipRemove: (chip: string) => void;
  /** What is typed after the chips. */
  value: string;
  onChangeText: (text: string) => void;
  onSubmit: () => void;
  testID?: string;
};

export function FloatingTextChipsInput({
  label,
  helpText,
  chips,
  onChipRemove,
  value,
  onChangeText,
  onSubmit,
  testID,
}: Props) {
  const theme = useTheme();
  const input = useRef<TextInput>(null);
  const [focused, setFocused] = useState(false);
  return (
    <FloatingInputContainer
      {...{label, helpText, focused}}
      hasValue={Boolean(value) || chips.length > 0}
      focusedLabel={focused}
      defaultHeight={2.5 * CHIP_HEIGHT}
      canGrow
      wrapChildren
      focus={() => input.current?.focus()}
    >
      {chips.map((chip) => (
        <SelectedChip key={chip} id={chip} text={chip} onRemove={onChipRemove} />
      ))}
      <TextInput
        ref={input}
        aria-label={label}
        value={value}
        onChangeText={onChangeText}
        onSubmitEditing={onSubmit}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        autoCapitalize='none'
        returnKeyType='done'
        keyboardAppearance={getKeyboardAppearanceFromTheme(theme)}
        style={getStyles(theme).input}
        testID={testID}
      />
    </FloatingInputContainer>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  input: {
    ...typography('Body', 200),
    flex: 1,
    minWidth: 80,
    minHeight: 32,
    padding: 0,
    color: theme.centerChannelColor,
    // The box shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
}));
