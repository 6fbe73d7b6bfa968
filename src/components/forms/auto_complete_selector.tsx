import {useState} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {type SelectedItem, type SelectorOption, SettingsStore} from '@/managers/navigation/settings_store';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {VimbraIcon} from '../vimbra_icon';
import {Footer, type FooterProps} from './footer';
import {Label} from './label';
import {getTextAndValueFromSelectedItem, useItemNames} from './selection';

type Props = Omit<FooterProps, 'disabledText'> & {
  /** 'users', 'channels' or 'dynamic'; without it the choices are `options`. */
  dataSource?: string;
  options?: SelectorOption[];
  getDynamicOptions?: (term: string) => Promise<SelectorOption[] | undefined>;
  /** Left out, the field shows what was picked last. */
  selected?: string | string[];
  /** Gets a list where `isMultiselect`. */
  onSelected?: (selection: SelectorOption | SelectorOption[]) => void;
  isMultiselect?: boolean;
  placeholder?: string;
  label?: string;
  optional?: boolean;
  roundedBorders?: boolean;
  omitMargins?: boolean;
  testID?: string;
};

/** The drop-down field of forms and messages. The choosing happens on a screen of its own. */
export function AutoCompleteSelector({dataSource, options, selected, isMultiselect = false, label, ...props}: Props) {
  const {disabled, roundedBorders = true, testID} = props;
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const title =
    props.placeholder || intl.formatMessage({id: 'mobile.action_menu.select', defaultMessage: 'Select an option'});

  // What a search has found is neither among the options nor stored, so its name is kept here.
  const [picked, setPicked] = useState<SelectorOption[]>([]);
  const values = selected === undefined ? picked.map(({value}) => value) : [selected].flat().filter(Boolean);
  const text = useItemNames(values, [...(options ?? []), ...picked], dataSource).join(', ') || title;

  const select = useLatestCallback((selection?: SelectedItem | SelectedItem[]) => {
    if (selection) {
      const chosen = [selection].flat().map((item) => getTextAndValueFromSelectedItem(item, intl.locale));
      setPicked(chosen);
      props.onSelected?.(Array.isArray(selection) ? chosen : chosen[0]);
    }
  });

  const open = usePreventDoubleTap(() => {
    SettingsStore.setIntegrationsSelectCallback(select);
    SettingsStore.setIntegrationsDynamicOptionsCallback(props.getDynamicOptions);
    navigateToScreen(Screens.INTEGRATION_SELECTOR, {dataSource, options, selected, title, isMultiselect});
  });

  return (
    <View style={[styles.field, !props.omitMargins && styles.margins]} testID={testID}>
      {label ? <Label label={label} optional={props.optional} testID={testID} /> : null}
      <TouchFeedback
        onPress={() => open()}
        disabled={disabled}
        style={[styles.box, roundedBorders && styles.rounded, disabled && styles.disabled]}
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
    borderColor: changeOpacity(theme.centerChannelColor, 0.1),
    backgroundColor: changeOpacity(theme.centerChannelBg, 0.9),
  },
  rounded: {borderRadius: 5},
  disabled: {opacity: 0.5},
  text: {...typography('Body', 200), flex: 1, color: theme.centerChannelColor},
  icon: {fontSize: 20, color: changeOpacity(theme.centerChannelColor, 0.5)},
}));
