import {StyleSheet, Text, View} from 'react-native';

import {FloatingInputContainer} from '@/components/floating_text_input/floating_input_container';
import {aroundText} from '@/constants/view';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

import {useFormField} from '../header/header_action';
import {VimbraIcon} from '../vimbra_icon';
import {describedBy} from './described_by';
import {Footer, type FooterProps} from './footer';
import {ClearField, useFieldName} from './label';
import {type SelectorProps, useSelector} from './use_selector';

const HEIGHT = 48;

type Props = SelectorProps &
  Partial<FooterProps> & {label: string; optional?: boolean; onClear?: () => void; testID?: string};

/** The drop-down field among fields with floating labels. It opens a screen on which the user chooses. */
export function FloatingSelector({label, optional, onClear, testID, ...props}: Props) {
  const {disabled = false, disabledText, helpText, errorText, errorId, location, ...selection} = props;
  const theme = useTheme();
  const name = useFieldName(label, optional);
  const {text, open} = useSelector(selection);
  const faded = dimmedColor(theme);
  useFormField();
  return (
    <View>
      <View>
        <FloatingInputContainer
          label={name}
          hasValue={Boolean(text)}
          defaultHeight={HEIGHT}
          focused={false}
          focusedLabel={Boolean(selection.placeholder)}
          focus={open}
          role='button'
          editable={!disabled}
          // A blank error colours the box. The footer shows the text.
          error={errorText && ' '}
          description={describedBy(props)}
          testID={testID}
        >
          <Text
            numberOfLines={1}
            style={[
              styles.text,
              onClear && styles.besideClear,
              {color: text ? theme.centerChannelColor : faded},
              disabled && styles.disabled,
            ]}
            testID={testID && `${testID}.value`}
          >
            {text || selection.placeholder}
          </Text>
          <VimbraIcon name='chevron-down' size={20} color={faded} style={disabled && styles.disabled} />
        </FloatingInputContainer>
        {onClear && (
          <View style={styles.clear}>
            <ClearField label={label} onClear={onClear} testID={testID} />
          </View>
        )}
      </View>
      {location && <Footer {...{disabled, disabledText, helpText, errorText, errorId, location}} />}
    </View>
  );
}

const styles = StyleSheet.create({
  text: {...typography('Body', 200), flex: 1},
  disabled: {opacity: 0.5},
  // The clear button lies over the box, because a button may not contain another one.
  clear: {position: 'absolute', bottom: 2, right: 40, height: aroundText(HEIGHT), justifyContent: 'center'},
  besideClear: {marginRight: 36},
});
