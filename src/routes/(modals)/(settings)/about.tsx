import {cardRoute} from '@/components/navigation_header/card_route';
import {About} from '@/screens/settings/about';

export default cardRoute({title: ({headerTitle}: {headerTitle: string}) => headerTitle, screen: About});
