import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {Servers} from '@/components/servers';
import {openServers} from '@/components/servers/sheet';
import {useServer} from '@/database/server_context';
import {useServerManagedConfig} from '@/managers/managed_app/server_lock';
import {logOutAfterAsking} from '@/managers/session/server_alerts';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

export function Header() {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {serverUrl, displayName} = useServer();
  const showsServers = useServerManagedConfig().allowOtherServers !== 'false';
  const name = (
    <Text numberOfLines={1} style={styles.text}>
      {displayName}
    </Text>
  );
  return (
    <View style={styles.header}>
      {showsServers && <Servers />}
      <View style={[styles.name, showsServers && styles.indented]}>
        {showsServers ? <TouchFeedback onPress={openServers}>{name}</TouchFeedback> : name}
      </View>
      <TouchFeedback
        onPress={() => logOutAfterAsking(serverUrl, intl)}
        style={styles.logout}
        testID='select_team.logout.button'
      >
        <FormattedText id='account.logout' defaultMessage='Log out' style={styles.text} />
      </TouchFeedback>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {height: 60, flexDirection: 'row', alignItems: 'center'},
  name: {flex: 1, marginLeft: 24},
  indented: {marginLeft: 66},
  logout: {padding: 12, marginRight: 12},
  text: {...typography('Body', 100, 'SemiBold'), color: changeOpacity(theme.sidebarHeaderTextColor, 0.72)},
}));
