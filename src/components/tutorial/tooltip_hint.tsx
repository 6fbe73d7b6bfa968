import type {ReactElement} from 'react';
import {type MessageDescriptor, useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {Preferences} from '@/constants/preference';
import {changeOpacity} from '@/theme/colors';
import {textSize, typography} from '@/theme/typography';

type Props = {picture: ReactElement | IconName; message: MessageDescriptor; onClose: () => void; testID: string};

/** The text colour of a light theme, because the bubble is white in every theme. */
const INK = Preferences.THEMES.denim.centerChannelColor;

/** What a `Tooltip` holds when it teaches a gesture. */
export function TooltipHint({picture, message, onClose, testID}: Props) {
  const intl = useIntl();
  return (
    <View style={styles.hint} testID={testID}>
      {typeof picture === 'string' ? <VimbraIcon name={picture} size={36} color={INK} /> : picture}
      <Text style={styles.text} testID={`${testID}.description`}>
        {intl.formatMessage(message)}
      </Text>
      <TouchFeedback
        onPress={onClose}
        hitSlop={10}
        style={styles.close}
        accessibilityLabel={intl.formatMessage({id: 'channel_info.close', defaultMessage: 'Close'})}
        testID={`${testID}.close.button`}
      >
        <VimbraIcon name='close' size={18} color={changeOpacity(INK, 0.56)} />
      </TouchFeedback>
    </View>
  );
}

const styles = StyleSheet.create({
  hint: {alignItems: 'center', gap: 4, paddingVertical: 20, paddingHorizontal: 8},
  text: {...typography('Heading', 200), ...textSize(16, 20), textAlign: 'center', color: INK},
  close: {position: 'absolute', top: 10, right: 10},
});
