import {cardRoute} from '@/components/navigation_header/card_route';
import {NotificationMention} from '@/screens/settings/notifications/mentions';

export default cardRoute({title: ({title}: {title: string}) => title, screen: NotificationMention});
