import {View, type TextStyle} from 'react-native';

import {ALERT} from '@/constants/live_region';
import type {ScreenName} from '@/constants/screens';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {Markdown} from '../markdown';

/** The texts are markdown. */
export type FooterProps = {
  disabled?: boolean;
  disabledText?: string;
  helpText?: string;
  errorText?: string;
  errorId?: string;
  location: ScreenName;
};

/** What stands under a form's field. */
export function Footer({disabled, disabledText, helpText, errorText, errorId, location}: FooterProps) {
  const styles = getStyles(useTheme());
  const markdown = (text: string, style: TextStyle) => (
    <Markdown value={text} baseTextStyle={style} location={location} disableAtMentions />
  );
  return (
    <>
      {disabled && disabledText ? <View style={styles.help}>{markdown(disabledText, styles.helpText)}</View> : null}
      {helpText ? <View style={styles.help}>{markdown(helpText, styles.helpText)}</View> : null}
      {errorText ? (
        <View {...ALERT} nativeID={errorId} style={styles.error}>
          {markdown(errorText, styles.errorText)}
        </View>
      ) : null}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  help: {marginTop: 5},
  helpText: {...typography('Body', 75), color: dimmedColor(theme)},
  error: {marginTop: 5},
  errorText: {...typography('Body', 75), color: theme.errorTextColor},
}));
