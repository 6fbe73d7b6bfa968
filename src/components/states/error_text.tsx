import {useIntl} from 'react-intl';
import {type StyleProp, StyleSheet, Text, type TextStyle} from 'react-native';

import {ALERT} from '@/constants/live_region';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {getErrorMessage} from '@/utils/errors';

type Props = {error: unknown; textStyle?: StyleProp<TextStyle>; testID?: string};

export function ErrorTextComponent({error, textStyle, testID}: Props) {
  const intl = useIntl();
  const color = useTheme().errorTextColor || '#DA4A4A';
  return (
    <Text {...ALERT} style={[styles.text, {color}, textStyle]} testID={testID}>
      {getErrorMessage(error, intl)}
    </Text>
  );
}

const styles = StyleSheet.create({text: {...typography('Body', 75), marginVertical: 15}});
