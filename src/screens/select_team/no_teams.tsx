import {StyleSheet, Text, View} from 'react-native';

import {NoTeamsIllustration} from '@/components/illustrations/teams';
import {changeOpacity} from '@/theme/colors';
import {typography} from '@/theme/typography';

export function NoTeams({title, description, color}: {title: string; description: string; color: string}) {
  return (
    <View style={styles.column}>
      <NoTeamsIllustration color={color} />
      <Text role='heading' style={[styles.title, {color}]}>
        {title}
      </Text>
      <Text style={[styles.description, {color: changeOpacity(color, 0.72)}]}>{description}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  column: {flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24},
  title: {...typography('Heading', 400), marginTop: 16, textAlign: 'center'},
  description: {...typography('Body', 200), maxWidth: 334, marginTop: 8, textAlign: 'center'},
});
