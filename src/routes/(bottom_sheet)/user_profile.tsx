import type {UserProfileProps} from '@/managers/navigation/openers';
import {usePropsFromParams} from '@/managers/navigation/params';
import {UserProfile} from '@/screens/user_profile';

export default function UserProfileRoute() {
  return <UserProfile {...usePropsFromParams<UserProfileProps>()} />;
}
