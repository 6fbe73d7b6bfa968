import {modalRoute} from '@/components/navigation_header/modal_route';
import type {Screens} from '@/constants/screens';
import {IntegrationSelector} from '@/screens/integration_selector';

export default modalRoute<typeof Screens.INTEGRATION_SELECTOR>({
  title: ({title}) => title,
  screen: IntegrationSelector,
  closeTestID: 'integration_selector.cancel.button',
});
