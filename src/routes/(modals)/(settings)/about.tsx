import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {About} from '@/screens/settings/about';

export default cardRoute<typeof Screens.ABOUT>({title: ({headerTitle}) => headerTitle, screen: About});
