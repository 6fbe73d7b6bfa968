import {modalRoute} from '@/components/navigation_header/modal_route';
import {RescheduledDraft} from '@/screens/scheduling/reschedule';

export default modalRoute({
  title: {id: 'mobile.reschedule_draft.title', defaultMessage: 'Change Schedule'},
  screen: RescheduledDraft,
  closeTestID: 'close.reschedule_draft.button',
});
