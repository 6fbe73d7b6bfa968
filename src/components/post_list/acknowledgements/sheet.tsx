import {BottomSheetFlatList} from '@gorhom/bottom-sheet';

import {openListSheet} from '@/components/bottom_sheet/list_sheet';
import {WIDE_LIST} from '@/components/bottom_sheet/sizes';
import {FormattedRelativeTime} from '@/components/dates/formatted_relative_time';
import {UserItem} from '@/components/user/user_item';
import type {ScreenName} from '@/constants/screens';
import {aroundText} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {queryUsersById} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {openUserProfile} from '@/managers/navigation/openers';
import {afterSheet} from '@/managers/navigation/sheet';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {PostAcknowledgement} from '@/types/post';

type Props = {acknowledgements: PostAcknowledgement[]; channelId: string; location: ScreenName};

const USER_ROW_HEIGHT = 36 + aroundText(24);

export function openAcknowledgements(title: string, list: Props): void {
  openListSheet(<UsersList {...list} />, {
    title,
    rows: list.acknowledgements.length,
    rowHeight: USER_ROW_HEIGHT,
    testID: 'acknowledgements',
  });
}

function UsersList({acknowledgements, channelId, location}: Props) {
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
  return <BottomSheetFlatList {...WIDE_LIST} data={users} renderItem={renderUser} />;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {height: USER_ROW_HEIGHT},
  time: {...typography('Body', 75), color: dimmedColor(theme)},
}));
