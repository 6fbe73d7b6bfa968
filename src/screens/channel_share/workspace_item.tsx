import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {useNow} from '@/components/dates/use_now';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity, dimmedColor, readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {getConnectionStatus, type Workspace, workspaceName} from './workspaces';

const labels = defineMessages({
  connected: {id: 'channel_share.status.online', defaultMessage: 'Online'},
  offline: {id: 'channel_share.status.offline', defaultMessage: 'Offline'},
  pending: {id: 'channel_share.status.pending_save', defaultMessage: 'Pending save'},
  saving: {id: 'channel_share.status.saving', defaultMessage: 'Saving'},
  unconfirmed: {id: 'channel_share.status.connection_pending', defaultMessage: 'Connection pending'},
});

type Props = {workspace: Workspace; disabled: boolean; onRemove: () => void};

export function WorkspaceItem({workspace, disabled, onRemove}: Props) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  const remove = usePreventDoubleTap(onRemove);
  const name = workspaceName(workspace);
  const status = useNow((now) => getConnectionStatus(workspace, now));
  const color = {
    connected: styles.good,
    offline: styles.bad,
    pending: styles.bad,
    saving: styles.neutral,
    unconfirmed: styles.neutral,
  }[status];
  return (
    <View style={styles.row}>
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      {status === 'connected' && <VimbraIcon name='check-circle' size={14} style={color} />}
      <Text style={[styles.status, color]}>{formatMessage(labels[status])}</Text>
      <TouchFeedback
        onPress={() => remove()}
        disabled={disabled}
        style={styles.remove}
        accessibilityLabel={formatMessage(
          {id: 'channel_share.remove_workspace_label', defaultMessage: 'Remove {workspaceName}'},
          {workspaceName: name},
        )}
      >
        <VimbraIcon name='trash-can-outline' size={20} style={styles.neutral} />
      </TouchFeedback>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 52,
    borderBottomWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  name: {...typography('Body', 200), flex: 1, color: theme.centerChannelColor},
  status: typography('Body', 75),
  good: {color: readableWith(theme.centerChannelBg, theme.onlineIndicator)},
  bad: {color: theme.errorTextColor},
  neutral: {color: dimmedColor(theme)},
  remove: {padding: 10, borderRadius: 4},
}));
