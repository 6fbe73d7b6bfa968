import {Screens} from '@/constants/screens';
import {ForgotPassword} from '@/screens/sign_in/forgot_password';
import {signInRoute} from '@/screens/sign_in/route';

export default signInRoute(Screens.FORGOT_PASSWORD, ForgotPassword);
