import {StyleSheet, Text, type StyleProp, type TextStyle} from 'react-native';

import {blendColors} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography, withStandIn} from '@/theme/typography';

import {FormattedText} from '../formatted_text';
import {VimbraIcon} from '../vimbra_icon';

type Props = {baseTextStyle?: StyleProp<TextStyle>; iconSize?: number; testID?: string};

/** Ends the last line of an edited message. */
export function EditedIndicator({baseTextStyle, iconSize = 14, testID = 'edited_indicator'}: Props) {
  const theme = useTheme();
  const color = blendColors(theme.centerChannelBg, theme.centerChannelColor, 0.75);
  return (
    <Text style={[baseTextStyle, styles.gap]} testID={testID}>
      {'  '}
      <VimbraIcon name='pencil-outline' size={iconSize} color={color} />
      <FormattedText id='post_message_view.edited' defaultMessage='Edited' style={[styles.label, {color}]} />
    </Text>
  );
}

const styles = StyleSheet.create({
  gap: {fontSize: typography('Body', 25).fontSize, opacity: 1},
  label: {fontFamily: withStandIn('OpenSans-Italic'), fontSize: typography('Body', 100).fontSize, fontWeight: '400'},
});
