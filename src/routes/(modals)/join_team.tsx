import {defineMessage} from 'react-intl';

import {modalRoute} from '@/components/navigation_header/modal_route';
import {JoinTeam} from '@/screens/select_team/join_team';

export default modalRoute({
  title: defineMessage({id: 'mobile.add_team.join_team', defaultMessage: 'Join Another Team'}),
  screen: JoinTeam,
  closeTestID: 'close.join_team.button',
});
