import type {ReactNode} from 'react';
import {StyleSheet, Text, View} from 'react-native';

import {Button, type ButtonProps} from '@/components/button';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

type Props = {
  drawing: ReactNode;
  title: string;
  text: string;
  button?: Pick<ButtonProps, 'text' | 'emphasis' | 'onPress'>;
  secondButton?: Pick<ButtonProps, 'text' | 'onPress'>;
  isOnSidebar?: boolean;
};

/** Stands in the place of a list that has nothing to show, and says why. */
export function EmptyView({drawing, title, text, button, secondButton, isOnSidebar}: Props) {
  const theme = useTheme();
  const color = isOnSidebar ? theme.sidebarText : theme.centerChannelColor;
  return (
    <View style={styles.column}>
      {drawing}
      <Text role='heading' style={[styles.title, {color}]}>
        {title}
      </Text>
      <Text style={[styles.text, {color: changeOpacity(color, 0.8)}]}>{text}</Text>
      {button && (
        <View style={styles.buttons}>
          {secondButton && <Button {...secondButton} size='lg' emphasis='tertiary' isInverted={isOnSidebar} />}
          <Button {...button} size='lg' isInverted={isOnSidebar} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: {
    flexGrow: 1,
    width: '100%',
    maxWidth: 480,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 32,
  },
  title: {
    ...typography('Heading', 400),
    maxWidth: '100%',
    marginTop: 32,
    textAlign: 'center',
  },
  buttons: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 12, marginTop: 24},
  text: {
    ...typography('Body', 200),
    marginTop: 8,
    textAlign: 'center',
  },
});
