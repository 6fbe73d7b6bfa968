import {Screens} from '@/constants/screens';
import {signInRoute} from '@/screens/sign_in/route';
import {SSO} from '@/screens/sign_in/sso';

export default signInRoute(Screens.SSO, SSO);
