import {defineMessages, useIntl} from 'react-intl';
import {Text} from 'react-native';

import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {OptionItem} from '@/components/option_item';
import {bottomSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {RemoteCluster} from '@/types/channel';

import {workspaceName} from './workspaces';

const messages = defineMessages({
  title: {id: 'channel_share.add_workspace_sheet.title', defaultMessage: 'Connected Workspaces'},
  choose: {
    id: 'channel_share.add_workspace_sheet.subtitle',
    defaultMessage: 'Select a connected workspace to share this channel with',
  },
  noneLeft: {
    id: 'channel_share.add_workspace_sheet.all_connected',
    defaultMessage: 'All connected workspaces are already sharing this channel.',
  },
});

type Props = {available: RemoteCluster[]; onSelect: (remote: RemoteCluster) => void};

export function openAddWorkspaceSheet(props: Props): void {
  bottomSheet(() => <AddWorkspaceSheetContent {...props} />);
}

function AddWorkspaceSheetContent({available, onSelect}: Props) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  function select(remote: RemoteCluster) {
    onSelect(remote);
    return dismissBottomSheet();
  }
  return (
    <BottomSheetContent title={formatMessage(messages.title)} testID='channel_share.add_workspace_sheet'>
      <Text style={styles.hint}>{formatMessage(available.length > 0 ? messages.choose : messages.noneLeft)}</Text>
      {available.map((remote) => (
        <OptionItem
          key={remote.remote_id}
          type='default'
          label={workspaceName(remote)}
          labelNumberOfLines={1}
          action={() => select(remote)}
        />
      ))}
    </BottomSheetContent>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  hint: {...typography('Body', 100), marginBottom: 8, color: dimmedColor(theme)},
}));
