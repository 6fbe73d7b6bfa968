import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {ScrollView, Text, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import type {ActionResult} from '@/actions/frame';
import {fetchChannelSharedRemotes, fetchRemoteClusters} from '@/actions/remote/shared_channel';
import {Button} from '@/components/button';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {OptionItem} from '@/components/option_item';
import {LoadingView} from '@/components/states/loading';
import {SectionNotice} from '@/components/states/section_notice';
import {Screens} from '@/constants/screens';
import {PAGE_COLUMN} from '@/constants/view';
import {useServerUrl} from '@/database/server_context';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import {showAlert} from '@/platform/alerts';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {RemoteCluster} from '@/types/channel';
import {getErrorMessage} from '@/utils/errors';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {openAddWorkspaceSheet} from './add_sheet';
import {confirmRemovals, saveWorkspaces} from './save';
import {WorkspaceItem} from './workspace_item';
import {withAdded, withRemoved, withSharing, type Workspace} from './workspaces';

const messages = defineMessages({
  share: {id: 'channel_settings.share_with_connected_workspaces', defaultMessage: 'Share with connected workspaces'},
  shareHelp: {
    id: 'channel_share.share_with_connected_workspaces_description',
    defaultMessage:
      'Collaborate with trusted organizations in this channel. Connections must be defined by a system admin.',
  },
  noRemotes: {
    id: 'channel_share.no_remotes_warning',
    defaultMessage: 'No connected workspaces are available. Contact your system admin to add one.',
  },
  shared: {
    id: 'channel_share.workspaces_sharing_this_channel',
    defaultMessage: 'Workspaces this channel is shared with',
  },
  notShared: {
    id: 'channel_share.no_workspaces_sharing_this_channel',
    defaultMessage: 'This channel is not shared with any connected workspaces yet.',
  },
  add: {id: 'channel_share.add_workspace', defaultMessage: 'Add workspace'},
  save: {id: 'channel_share.save', defaultMessage: 'Save'},
  saveFailed: {id: 'channel_share.error_title', defaultMessage: 'Error'},
  loadFailed: {
    id: 'channel_share.fetch_error_title',
    defaultMessage: 'Failed to load connected workspaces or connections',
  },
});

type ChannelShareProps = {channelId: string; displayName: string};

type Lists = {remoteClusters: RemoteCluster[]; remotes: RemoteCluster[]};

/** Chooses the connected workspaces with which a channel is shared. Tells the opener's callback of each saving. */
export function ChannelShare(props: ChannelShareProps) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {bottom} = useSafeAreaInsets();
  const serverUrl = useServerUrl();
  const onSaved = useCallbackScreen(Screens.CHANNEL_SHARE);
  const [lists, setLists] = useState<ActionResult<Lists>>();
  useFetchOnOpen(async () => {
    const [all, shared] = await Promise.all([
      fetchRemoteClusters(serverUrl),
      fetchChannelSharedRemotes(serverUrl, props.channelId),
    ]);
    setLists('error' in all ? all : {...all, ...shared});
  });
  if (!lists) {
    return <LoadingView />;
  }
  return (
    <ScrollView style={{marginBottom: bottom}} contentContainerStyle={styles.column} testID='channel_share.screen'>
      {'error' in lists ? (
        <SectionNotice
          type='danger'
          title={intl.formatMessage(messages.loadFailed)}
          text={getErrorMessage(lists.error, intl)}
          location={Screens.CHANNEL_SHARE}
        />
      ) : (
        <SharingForm {...props} {...lists} onSaved={onSaved} />
      )}
    </ScrollView>
  );
}

function SharingForm({
  channelId,
  displayName,
  remoteClusters,
  remotes,
  onSaved,
}: ChannelShareProps & Lists & {onSaved?: () => void}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const [workspaces, setWorkspaces] = useState(() =>
    remotes.map((remote): Workspace => ({...remote, status: 'saved'})),
  );
  const [isOn, setIsOn] = useState(remotes.length > 0);
  const hasRemotes = remoteClusters.length > 0;
  const shown = workspaces.filter(({status}) => status !== 'removed');

  function change(next: Workspace[]) {
    setWorkspaces(next);
    setIsOn((wasOn) => wasOn && next.length > 0);
  }
  function toggle(turnsOn: boolean) {
    setWorkspaces(withSharing(workspaces, turnsOn));
    setIsOn(turnsOn);
  }
  const add = () =>
    openAddWorkspaceSheet({
      available: remoteClusters.filter((remote) => !shown.some(({remote_id}) => remote_id === remote.remote_id)),
      onSelect: (remote) => setWorkspaces((now) => withAdded(now, remote)),
    });
  const [save, isSaving] = useOneAtATime(async () => {
    if (await confirmRemovals(intl, displayName, workspaces)) {
      const result = await saveWorkspaces(serverUrl, channelId, workspaces, change);
      if ('error' in result) {
        showAlert(intl.formatMessage(messages.saveFailed), getErrorMessage(result.error, intl));
      }
      onSaved?.();
    }
  });
  useHeaderButton({
    text: intl.formatMessage(messages.save),
    onPress: save,
    disabled: isSaving || workspaces.every(({status}) => status === 'saved'),
    testID: 'channel_share.save.button',
  });

  return (
    <>
      <OptionItem
        type='toggle'
        label={intl.formatMessage(messages.share)}
        description={intl.formatMessage(messages.shareHelp)}
        selected={isOn && hasRemotes}
        disabled={isSaving || !hasRemotes}
        action={toggle}
        testID='channel_share.toggle'
      />
      {!hasRemotes && <SectionNotice title={intl.formatMessage(messages.noRemotes)} location={Screens.CHANNEL_SHARE} />}
      {isOn && hasRemotes && (
        <>
          <View>
            <Text role='heading' style={styles.title}>
              {intl.formatMessage(workspaces.length > 0 ? messages.shared : messages.notShared)}
            </Text>
            {shown.map((workspace) => (
              <WorkspaceItem
                key={workspace.remote_id}
                workspace={workspace}
                disabled={isSaving}
                onRemove={() => change(withRemoved(workspaces, workspace))}
              />
            ))}
          </View>
          <Button
            text={intl.formatMessage(messages.add)}
            iconName='plus'
            size='lg'
            emphasis='tertiary'
            disabled={isSaving}
            onPress={add}
            testID='channel_share.add_workspace.button'
          />
        </>
      )}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  column: {...PAGE_COLUMN, gap: 16, paddingVertical: 16},
  title: {...typography('Body', 100, 'SemiBold'), color: theme.centerChannelColor},
}));
