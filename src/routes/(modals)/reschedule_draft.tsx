import {modalRoute} from '@/components/navigation_header/modal_route';
import type {Screens} from '@/constants/screens';
import {RescheduledDraft} from '@/screens/scheduling/reschedule';

export default modalRoute<typeof Screens.RESCHEDULE_DRAFT>({
  title: {id: 'mobile.reschedule_draft.title', defaultMessage: 'Change Schedule'},
  screen: RescheduledDraft,
  closeTestID: 'close.reschedule_draft.button',
});
