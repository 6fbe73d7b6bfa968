import {defineMessage} from 'react-intl';

import {modalRoute} from '@/components/navigation_header/modal_route';
import {CreateDirectMessage} from '@/screens/create_direct_message';

export default modalRoute({
  title: defineMessage({id: 'create_direct_message.title', defaultMessage: 'Create Direct Message'}),
  screen: CreateDirectMessage,
  closeTestID: 'close.create_direct_message.button',
});
