import type {StyleProp, TextStyle} from 'react-native';

import {PressableText} from '@/components/press/pressable_text';
import {Screens} from '@/constants/screens';
import {getTeamIdOfChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import {navigateToHomeTab, navigateToRoot} from '@/managers/navigation/navigate';
import {startDetached} from '@/utils/detached';

type Props = {
  hashtag: string;
  /** The channel in which the hashtag stands. */
  channelId?: string;
  linkStyle: StyleProp<TextStyle>;
};

export function Hashtag({hashtag, channelId = '', linkStyle}: Props) {
  const {database} = useServer();
  const term = `#${hashtag}`;

  async function search() {
    const teamId = await getTeamIdOfChannel(database, channelId);
    await navigateToRoot();
    navigateToHomeTab(Screens.SEARCH, {searchTerm: term, teamId});
  }

  return (
    <PressableText style={linkStyle} onPress={() => startDetached(search(), 'Searching for a hashtag')}>
      {term}
    </PressableText>
  );
}
