import {Screens} from '@/constants/screens';
import {Onboarding} from '@/screens/onboarding';
import {signInRoute} from '@/screens/sign_in/route';

export default signInRoute(Screens.ONBOARDING, Onboarding);
