import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {Display} from '@/screens/settings/display';

export default cardRoute({title: defineMessage({id: 'settings.display', defaultMessage: 'Display'}), screen: Display});
