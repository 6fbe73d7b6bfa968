import {AppBindingLocations} from '@/constants/app';
import {useObserved} from '@/database/hooks';
import {observeCurrentTeamId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';

import {BindingRow} from './binding_row';
import {observeBindings} from './bindings';

type Props = {channelId: string; dismissChannelInfo: () => Promise<void>};

/** A row for each action that an installed app offers for channels. */
export function ChannelInfoAppBindings({channelId, dismissChannelInfo}: Props) {
  const {serverUrl, database} = useServer();
  const teamId = useObserved(() => observeCurrentTeamId(database), [database]);
  const bindings = useObserved(() => observeBindings(serverUrl, AppBindingLocations.CHANNEL_HEADER_ICON), [serverUrl]);
  return bindings?.map((binding) => (
    <BindingRow
      key={`${binding.app_id}${binding.location}`}
      binding={binding}
      context={{channel_id: channelId, team_id: teamId}}
      close={dismissChannelInfo}
      testID={`channel_info.options.app_binding.option.${binding.location}`}
    />
  ));
}
