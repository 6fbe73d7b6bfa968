import type {ReactElement} from 'react';
import {Text, View} from 'react-native';

import {Button, type ButtonProps} from '@/components/button';
import type {Theme} from '@/constants/themes';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {
  drawing: ReactElement;
  title: string;
  message: string;
  button: Pick<ButtonProps, 'text' | 'emphasis' | 'onPress'>;
};

/** Stands in place of the channels, says why there are none, and offers the way to them. */
export function ColumnNotice({drawing, title, message, button}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <View style={styles.notice}>
      {drawing}
      <Text role='heading' style={styles.title}>
        {title}
      </Text>
      <Text style={styles.message}>{message}</Text>
      <Button {...button} theme={theme} size='lg' isInverted />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  notice: {
    flexGrow: 1,
    maxWidth: 480,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    padding: 20,
  },
  title: {...typography('Heading', 400), marginTop: 20, textAlign: 'center', color: theme.sidebarHeaderTextColor},
  message: {...typography('Body', 200), marginTop: 8, marginBottom: 24, textAlign: 'center', color: theme.sidebarText},
}));
