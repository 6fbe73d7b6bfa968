import {Screens} from '@/constants/screens';
import {MFA} from '@/screens/sign_in/mfa';
import {signInRoute} from '@/screens/sign_in/route';

export default signInRoute(Screens.MFA, MFA);
