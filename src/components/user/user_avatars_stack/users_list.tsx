import {BottomSheetFlatList} from '@gorhom/bottom-sheet';

import {openListSheet} from '@/components/bottom_sheet/list_sheet';
import {WIDE_LIST} from '@/components/bottom_sheet/sizes';
import type {ScreenName} from '@/constants/screens';
import type {UserModel} from '@/database/models/user';
import {openUserProfile} from '@/managers/navigation/openers';
import {afterSheet} from '@/managers/navigation/sheet';

import {USER_ITEM_HEIGHT, UserItem} from '../user_item';

type Props = {users: UserModel[]; channelId?: string; location: ScreenName};

export function openUsersSheet(title: string, list: Props): void {
  openListSheet(<UsersList {...list} />, {title, rows: list.users.length, rowHeight: USER_ITEM_HEIGHT});
}

/** People in a sheet. A press leads from the sheet to the profile. */
function UsersList({users, channelId, location}: Props) {
  const showProfile = ({id}: UserModel) => afterSheet(() => openUserProfile({userId: id, channelId, location}));
  return (
    <BottomSheetFlatList
      {...WIDE_LIST}
      data={users}
      renderItem={({item}: {item: UserModel}) => <UserItem user={item} onUserPress={showProfile} />}
      overScrollMode='always'
    />
  );
}
