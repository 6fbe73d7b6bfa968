import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {OptionBox, OPTIONS_HEIGHT} from '@/components/menu/option_box';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeCanCreateChannels, observeCanJoinChannels} from '@/database/queries/team_rights';
import {useServer} from '@/database/server_context';
import {useClose} from '@/managers/navigation/back';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {PlainScreen} from '@/managers/navigation/screen_props';
import {catchTyping} from '@/platform/composer_input';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

export function QuickOptions() {
  const intl = useIntl();
  const {database} = useServer();
  const canJoinChannels = useObserved(() => observeCanJoinChannels(database), [database]);
  const canCreateChannels = useObserved(() => observeCanCreateChannels(database), [database]);
  const close = useClose();
  const [leaveFor] = useOneAtATime((screen: PlainScreen) => {
    catchTyping();
    return close().then(() => navigateToScreen(screen));
  });
  return (
    <View style={styles.row}>
      {canJoinChannels && (
        <OptionBox
          iconName='globe'
          text={intl.formatMessage({id: 'find_channels.directory', defaultMessage: 'Directory'})}
          onPress={() => leaveFor(Screens.BROWSE_CHANNELS)}
        />
      )}
      <OptionBox
        iconName='account-outline'
        text={intl.formatMessage({id: 'find_channels.open_dm', defaultMessage: 'Open a DM'})}
        onPress={() => leaveFor(Screens.CREATE_DIRECT_MESSAGE)}
      />
      {canCreateChannels && (
        <OptionBox
          iconName='plus'
          text={intl.formatMessage({id: 'find_channels.new_channel', defaultMessage: 'New Channel'})}
          onPress={() => leaveFor(Screens.CREATE_OR_EDIT_CHANNEL)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {height: OPTIONS_HEIGHT, flexDirection: 'row', gap: 8, marginHorizontal: 20, marginTop: 8},
});
