/*
 * Draws one agent as an entry of a sheet, with its picture, its name and a check mark if it is the
 * chosen one. The address of the picture is built from the current server and the agent's id, and
 * a press goes straight to the caller.
 */
import {buildAbsoluteUrl} from '@/actions/remote/file';
import {buildProfileImageUrl} from '@/actions/remote/user';
import {SlideUpPanelItem} from '@/components/menu/slide_up_panel_item';
import {ACCOUNT_OUTLINE_IMAGE} from '@/constants/profile';
import {useServerUrl} from '@/database/server_context';
import {useTheme} from '@/theme/provider';

type Props = {
  agent: {id: string; displayName: string; username: string; lastIconUpdate?: number};
  isSelected: boolean;
  onPress: () => unknown;
  testID: string;
};

const ROUND = {borderRadius: 12};

/** An agent in a sheet that lets the user choose one. */
export function AgentRow({agent, isSelected, onPress, testID}: Props) {
  const {linkColor} = useTheme();
  const serverUrl = useServerUrl();
  // The id is that of the agent's user.
  const uri = buildAbsoluteUrl(serverUrl, buildProfileImageUrl(serverUrl, agent.id, agent.lastIconUpdate));
  // An empty `displayName` gives way to the username, and a missing address to the outline image.
  return (
    <SlideUpPanelItem
      text={agent.displayName || agent.username}
      leftIcon={uri ? {uri} : ACCOUNT_OUTLINE_IMAGE}
      leftImageStyles={ROUND}
      rightIcon={isSelected ? 'check' : undefined}
      rightIconStyles={{color: linkColor}}
      onPress={onPress}
      testID={testID}
    />
  );
}
