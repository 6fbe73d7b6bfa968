import {cardRoute} from '@/components/navigation_header/card_route';
import {ReportProblem} from '@/screens/settings/report_problem';

export default cardRoute({title: ({title}: {title: string}) => title, screen: ReportProblem});
