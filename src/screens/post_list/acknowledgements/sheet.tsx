import {BottomSheetFlatList} from '@gorhom/bottom-sheet';

import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {sheetHeight} from '@/components/bottom_sheet/sizes';
import {FormattedRelativeTime} from '@/components/dates/formatted_relative_time';
import {UserItem} from '@/components/user_item';
import type {ScreenName} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {queryUsersById} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {openUserProfile} from '@/managers/navigation/openers';
import {afterSheet, bottomSheet} from '@/managers/navigation/sheet';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {PostAcknowledgement} from '@/types/post';

type Props = {acknowledgements: PostAcknowledgement[]; channelId: string; location: ScreenName; timezone: string};

const USER_ROW_HEIGHT = 60;
const ROWS_AT_FIRST = 5;

/** Lists who acknowledged a post, and when. */
export function openAcknowledgements(title: string, list: Props): void {
  const {length} = list.acknowledgements;
  const height = sheetHeight({rows: Math.min(length, ROWS_AT_FIRST), rowHeight: USER_ROW_HEIGHT, title});
  bottomSheet(
    () => (
      <BottomSheetContent title={title} testID='acknowledgements'>
        <UsersList {...list} />
      </BottomSheetContent>
    ),
    length > ROWS_AT_FIRST ? [1, height, '80%'] : [1, height],
  );
}

function UsersList({acknowledgements, channelId, location, timezone}: Props) {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const times = new Map(acknowledgements.map(({user_id, acknowledged_at}) => [user_id, acknowledged_at]));
  const users = useObserved(() => queryUsersById(database, [...times.keys()]).observe(), [database, acknowledgements]);

  const renderUser = ({item}: {item: UserModel}) => (
    <UserItem
      user={item}
      size={40}
      containerStyle={styles.row}
      FooterComponent={
        <FormattedRelativeTime value={times.get(item.id) ?? 0} timezone={timezone} style={styles.time} />
      }
      onUserPress={() => afterSheet(() => openUserProfile({userId: item.id, channelId, location}))}
    />
  );
  return <BottomSheetFlatList data={users} renderItem={renderUser} />;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {height: USER_ROW_HEIGHT},
  time: {...typography('Body', 75), color: changeOpacity(theme.centerChannelColor, 0.64)},
}));
