import {useNavigationHeader} from '@/components/navigation_header/hooks';
import {SelectTeam} from '@/screens/select_team';

export default function SelectTeamRoute() {
  useNavigationHeader({animation: 'fade'});
  return <SelectTeam />;
}
