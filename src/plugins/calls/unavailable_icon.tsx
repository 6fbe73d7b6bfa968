import {type StyleProp, StyleSheet, type TextStyle, View} from 'react-native';

import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

type Props = {
  name: IconName;
  size: number;
  style?: StyleProp<TextStyle>;
  unavailable: boolean;
};

/** An icon that can be marked as unavailable, such as the microphone without its permission. */
export function UnavailableIconWrapper({name, size, style, unavailable}: Props) {
  const theme = useTheme();
  return (
    <View>
      <VimbraIcon
        name={name}
        size={size}
        style={[style, unavailable && {color: changeOpacity(theme.buttonColor, 0.32)}]}
      />
      {unavailable && (
        <View style={[styles.badge, {borderRadius: size / 4, backgroundColor: theme.centerChannelBg}]}>
          <VimbraIcon name='close-circle' size={size / 2} color={theme.dndIndicator} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({badge: {position: 'absolute', top: 0, right: -2}});
