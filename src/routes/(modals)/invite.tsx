import {defineMessage} from 'react-intl';

import {modalRoute} from '@/components/navigation_header/modal_route';
import {Invite} from '@/screens/invite';

export default modalRoute({
  title: defineMessage({id: 'invite.title', defaultMessage: 'Invite'}),
  screen: Invite,
  closeTestID: 'close.invite.button',
});
