import {StyleSheet, View} from 'react-native';

import {Badge} from '@/components/labels/badge';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';

import {useServerBadges} from './use_server_badges';

/** The badge in a header. It counts the mentions on all servers, except those in the channel or list that is open. */
export function OtherMentionsBadge({channelId}: {channelId: string}) {
  const serverUrl = useServerUrl();
  const {mentions} = useServerBadges({
    exceptChannelId: channelId,
    exceptThreadsOf: channelId === Screens.GLOBAL_THREADS ? serverUrl : undefined,
  });
  return (
    <View style={styles.holder}>
      <Badge
        type='Small'
        value={mentions}
        visible={mentions > 0}
        borderColor='transparent'
        style={styles.badge}
        testID='other_mentions.badge'
      />
    </View>
  );
}

const styles = StyleSheet.create({
  // Keeps room for two digits, so that the title does not move when the badge appears.
  holder: {minWidth: 30},
  badge: {position: 'relative', top: 0, left: 0, alignSelf: 'flex-start', marginHorizontal: 1},
});
