import {SheetList} from '@/components/bottom_sheet/list';
import type {ScreenName} from '@/constants/screens';
import type {UserModel} from '@/database/models/user';
import {openUserProfile} from '@/managers/navigation/openers';
import {afterSheet, openSheet} from '@/managers/navigation/sheet';

import {UserItem} from '../user_item';

type Props = {users: UserModel[]; channelId?: string; location: ScreenName};

export function openUsersSheet(title: string, list: Props): void {
  openSheet({fits: 'list', renderContent: () => <UsersList title={title} {...list} />});
}

/** People in a sheet. A press leads from the sheet to the profile. */
function UsersList({title, users, channelId, location}: Props & {title: string}) {
  const showProfile = ({id}: UserModel) => afterSheet(() => openUserProfile({userId: id, channelId, location}));
  return (
    <SheetList
      title={title}
      data={users}
      renderItem={({item}: {item: UserModel}) => <UserItem user={item} onUserPress={showProfile} />}
    />
  );
}
