import {useIntl} from 'react-intl';
import {
  ActivityIndicator,
  StyleSheet,
  Text,
  View,
  type ColorValue,
  type StyleProp,
  type TextStyle,
  type ViewStyle,
} from 'react-native';

import type {Theme} from '@/constants/themes';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

type Props = {
  size?: 'small' | 'large' | number;
  color?: ColorValue;
  /** Wins over `color`. */
  themeColor?: keyof Theme;
  containerStyle?: StyleProp<ViewStyle>;
  footerText?: string;
  footerTextStyles?: StyleProp<TextStyle>;
  testID?: string;
};

/** Shows a spinner in the middle of the room for something that is still loading. */
export function LoadingView(props: Omit<Props, 'containerStyle'>) {
  return <Loading size='large' {...props} containerStyle={styles.view} />;
}

export function Loading({size, color, themeColor, containerStyle, footerText, footerTextStyles, testID}: Props) {
  const theme = useTheme();
  const intl = useIntl();
  return (
    <View style={containerStyle} testID={testID}>
      <ActivityIndicator
        size={size}
        color={themeColor ? theme[themeColor] : (color ?? theme.buttonBg)}
        aria-label={intl.formatMessage({id: 'loading.label', defaultMessage: 'Loading'})}
      />
      {Boolean(footerText) && (
        <Text style={[typography(), {color: theme.centerChannelColor}, footerTextStyles]}>{footerText}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({view: {flex: 1, justifyContent: 'center'}});
