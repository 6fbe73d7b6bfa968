import {BottomSheetFlatList} from '@gorhom/bottom-sheet';

import type {ScreenName} from '@/constants/screens';
import type {UserModel} from '@/database/models/user';
import {openUserProfile} from '@/managers/navigation/openers';
import {afterSheet, bottomSheet} from '@/managers/navigation/sheet';

import {BottomSheetContent} from '../bottom_sheet/content';
import {sheetHeight} from '../bottom_sheet/sizes';
import {USER_ITEM_HEIGHT, UserItem} from '../user_item';

type Props = {users: UserModel[]; channelId?: string; location: ScreenName};

const ROWS_AT_FIRST = 5;

export function openUsersSheet(title: string, list: Props): void {
  const {length} = list.users;
  const height = sheetHeight({rows: Math.min(length, ROWS_AT_FIRST), rowHeight: USER_ITEM_HEIGHT, title});
  bottomSheet(
    () => (
      <BottomSheetContent title={title}>
        <UsersList {...list} />
      </BottomSheetContent>
    ),
    length > ROWS_AT_FIRST ? [1, height, '80%'] : [1, height],
  );
}

/** People in a sheet. A press leads from the sheet to the profile. */
export function UsersList({users, channelId, location}: Props) {
  const showProfile = ({id}: UserModel) => afterSheet(() => openUserProfile({userId: id, channelId, location}));
  return (
    <BottomSheetFlatList
      data={users}
      renderItem={({item}: {item: UserModel}) => <UserItem user={item} onUserPress={showProfile} />}
      overScrollMode='always'
    />
  );
}
