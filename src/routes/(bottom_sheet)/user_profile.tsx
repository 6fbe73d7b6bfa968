import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {UserProfile} from '@/screens/user_profile';

export default function UserProfileRoute() {
  return <UserProfile {...usePropsFromParams<typeof Screens.USER_PROFILE>()} />;
}
