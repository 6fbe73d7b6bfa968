import {Screens} from '@/constants/screens';
import {LoginOptions} from '@/screens/sign_in/login';
import {signInRoute} from '@/screens/sign_in/route';

export default signInRoute(Screens.LOGIN, LoginOptions);
