import {useNavigationHeader} from '@/components/navigation_header/hooks';
import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {SelectTeam} from '@/screens/select_team';

export default function SelectTeamRoute() {
  useNavigationHeader({animation: 'fade'});
  return <SelectTeam {...usePropsFromParams<typeof Screens.SELECT_TEAM>()} />;
}
