import type {ReactNode} from 'react';
import {useIntl, type MessageDescriptor} from 'react-intl';
import {Text, View} from 'react-native';

import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {
  headerText?: MessageDescriptor;
  /** At the right end of the header's line. */
  beside?: ReactNode;
  footerText?: MessageDescriptor;
  children: ReactNode;
};

/** A group of rows on a page of settings. */
export function SettingBlock({headerText, beside, footerText, children}: Props) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  return (
    <View style={styles.block}>
      {headerText && (
        <View style={styles.headerLine}>
          <Text role='heading' aria-level={2} style={styles.header}>
            {formatMessage(headerText)}
          </Text>
          {beside}
        </View>
      )}
      {children}
      {footerText && <SettingNote text={footerText} />}
    </View>
  );
}

export function SettingNote({text}: {text: MessageDescriptor}) {
  return <Text style={getStyles(useTheme()).note}>{useIntl().formatMessage(text)}</Text>;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  block: {marginBottom: 30},
  headerLine: {flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 12, marginBottom: 8},
  header: {...typography('Heading', 300, 'SemiBold'), flex: 1, color: theme.centerChannelColor},
  note: {...typography('Body', 75), marginTop: 10, color: dimmedColor(theme)},
}));
