import {useIntl} from 'react-intl';

import {ProfilePicture} from '@/components/user/profile_picture';
import {useRecord} from '@/database/hooks';
import type {AnyUser} from '@/utils/fields';
import {displayUsername} from '@/utils/user';

import {BaseChip, type ChipActionIcon} from './base_chip';

export type UserChipProps = {
  user: AnyUser;
  onPress?: (userId: string) => void;
  action?: {icon: ChipActionIcon; onPress?: (userId: string) => void};
  showAnimation?: boolean;
  testID?: string;
};

export function UserChip({user, onPress, action, ...props}: UserChipProps) {
  const {locale} = useIntl();
  useRecord(user);
  const withUserId = (handler?: (userId: string) => void) => handler && (() => handler(user.id));
  return (
    <BaseChip
      {...props}
      label={displayUsername(user, locale)}
      prefix={<ProfilePicture author={user} size={20} showStatus={false} />}
      onPress={withUserId(onPress)}
      action={action && {icon: action.icon, onPress: withUserId(action.onPress)}}
    />
  );
}
