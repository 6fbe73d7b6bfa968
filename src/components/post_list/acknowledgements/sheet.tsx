import {SheetList} from '@/components/bottom_sheet/list';
import {FormattedRelativeTime} from '@/components/dates/formatted_relative_time';
import {UserItem} from '@/components/user/user_item';
import type {ScreenName} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {queryUsersById} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {openUserProfile} from '@/managers/navigation/openers';
import {afterSheet, openSheet} from '@/managers/navigation/sheet';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {PostAcknowledgement} from '@/types/post';

type Props = {acknowledgements: PostAcknowledgement[]; channelId: string; location: ScreenName};

export function openAcknowledgements(title: string, list: Props): void {
  openSheet({fits: 'list', renderContent: () => <UsersList title={title} {...list} />});
}

function UsersList({title, acknowledgements, channelId, location}: Props & {title: string}) {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const times = new Map(acknowledgements.map(({user_id, acknowledged_at}) => [user_id, acknowledged_at]));
  const users = useObserved(() => queryUsersById(database, [...times.keys()]).observe(), [database, acknowledgements]);

  const renderUser = ({item}: {item: UserModel}) => (
    <UserItem
      user={item}
      size={40}
      containerStyle={styles.row}
      FooterComponent={<FormattedRelativeTime value={times.get(item.id) ?? 0} style={styles.time} />}
      onUserPress={() => afterSheet(() => openUserProfile({userId: item.id, channelId, location}))}
    />
  );
  return <SheetList title={title} data={users} renderItem={renderUser} />;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {paddingVertical: 8},
  time: {...typography('Body', 75), color: dimmedColor(theme)},
}));
