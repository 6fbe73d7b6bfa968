import {Text} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {VimbraIcon} from '../vimbra_icon';
import {type SelectorProps, useSelector} from './use_selector';

/** The drop-down field in a message. It opens a screen on which the user chooses. */
export function AutoCompleteSelector({disabled, testID, ...selection}: SelectorProps & FieldProps) {
  const styles = getStyles(useTheme());
  const {text, title, open} = useSelector(selection);
  return (
    <TouchFeedback
      onPress={open}
      disabled={disabled}
      style={[styles.box, disabled && styles.disabled]}
      accessibilityLabel={text || title}
      testID={testID && `${testID}.select.button`}
    >
      <Text numberOfLines={1} style={styles.text}>
        {text || title}
      </Text>
      <VimbraIcon name='chevron-down' style={styles.icon} />
    </TouchFeedback>
  );
}

type FieldProps = {disabled?: boolean; testID?: string};

const getStyles = makeStyleSheetFromTheme((theme) => ({
  box: {
    width: '100%',
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: 5,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
    backgroundColor: changeOpacity(theme.centerChannelBg, 0.9),
  },
  disabled: {opacity: 0.5},
  text: {...typography('Body', 200), flex: 1, color: theme.centerChannelColor},
  icon: {fontSize: 20, color: dimmedColor(theme)},
}));
