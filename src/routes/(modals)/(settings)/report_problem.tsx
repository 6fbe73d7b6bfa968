import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {ReportProblem} from '@/screens/settings/report_problem';

export default cardRoute<typeof Screens.REPORT_PROBLEM>({title: ({title}) => title, screen: ReportProblem});
