import {Text, View} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import type {Theme} from '@/constants/themes';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {VimbraIcon} from '../vimbra_icon';
import {Footer, type FooterProps} from './footer';
import {Label} from './label';
import {type SelectorProps, useSelector} from './use_selector';

type Props = SelectorProps &
  Omit<FooterProps, 'disabledText'> & {
    label?: string;
    optional?: boolean;
    onClear?: () => void;
    roundedBorders?: boolean;
    omitMargins?: boolean;
    testID?: string;
  };

/** The drop-down field of forms and messages. The choosing happens on a screen of its own. */
export function AutoCompleteSelector({label, ...props}: Props) {
  const {disabled, roundedBorders = true, testID} = props;
  const styles = getStyles(useTheme());
  const {text: names, title, open} = useSelector(props);
  const text = names || title;

  return (
    <View style={[styles.field, !props.omitMargins && styles.margins]} testID={testID}>
      {label ? <Label label={label} optional={props.optional} onClear={props.onClear} testID={testID} /> : null}
      <TouchFeedback
        onPress={open}
        disabled={disabled}
        style={[styles.box, roundedBorders ? styles.rounded : styles.band, disabled && styles.disabled]}
        accessibilityLabel={label ? `${label}: ${text}` : text}
        testID={testID && `${testID}.select.button`}
      >
        <Text numberOfLines={1} style={styles.text}>
          {text}
        </Text>
        <VimbraIcon name='chevron-down' style={styles.icon} />
      </TouchFeedback>
      <Footer helpText={props.helpText} errorText={props.errorText} location={props.location} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  field: {width: '100%'},
  margins: {marginTop: 10, marginBottom: 2},
  box: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 14,
    borderWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
    backgroundColor: changeOpacity(theme.centerChannelBg, 0.9),
  },
  rounded: {borderRadius: 5},
  band: {paddingHorizontal: 15, borderStartWidth: 0, borderEndWidth: 0},
  disabled: {opacity: 0.5},
  text: {...typography('Body', 200), flex: 1, color: theme.centerChannelColor},
  icon: {fontSize: 20, color: dimmedColor(theme)},
}));
