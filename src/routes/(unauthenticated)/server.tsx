import {Screens} from '@/constants/screens';
import {signInRoute} from '@/screens/sign_in/route';
import {Server} from '@/screens/sign_in/server';

export default signInRoute(Screens.SERVER, Server);
