import {modalRoute} from '@/components/navigation_header/modal_route';
import {IntegrationSelector} from '@/screens/integration_selector';

export default modalRoute({
  title: ({title}) => title,
  screen: IntegrationSelector,
  closeTestID: 'integration_selector.cancel.button',
});
