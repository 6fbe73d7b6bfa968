import {StyleSheet, Text, View} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

/** The body is plain text, since it holds names of people. */
export function MessageBox({header, body, type}: {header: string; body: string; type?: 'danger'}) {
  const theme = useTheme();
  const tint = type === 'danger' ? theme.dndIndicator : theme.sidebarTextActiveBorder;
  const color = theme.centerChannelColor;
  return (
    <View style={[styles.box, {backgroundColor: changeOpacity(tint, 0.08), borderColor: changeOpacity(tint, 0.16)}]}>
      <View style={[styles.ring, {borderColor: tint}]}>
        <VimbraIcon name='exclamation-thick' size={16} color={tint} />
      </View>
      <View style={styles.texts}>
        <Text style={[typography('Body', 100, 'SemiBold'), {color}]}>{header}</Text>
        <Text style={[typography('Body', 100), {color}]}>{body}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  box: {flexDirection: 'row', gap: 12, padding: 16, borderWidth: 1, borderRadius: 8},
  ring: {width: 28, height: 28, alignItems: 'center', justifyContent: 'center', borderWidth: 3, borderRadius: 14},
  texts: {flex: 1, gap: 8},
});
