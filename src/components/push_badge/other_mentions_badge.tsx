import {StyleSheet, View} from 'react-native';

import {Badge} from '@/components/labels/badge';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';

import {useServerBadges} from './use_server_badges';

/** For a header: the mentions on all servers, except those in its own channel, or in the list screen of that name. */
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
  // Room for two digits is kept, so that the title does not move when the badge comes.
  holder: {minWidth: 30},
  badge: {position: 'relative', top: 0, left: 0, alignSelf: 'flex-start', marginHorizontal: 1},
});
