import {useIntl} from 'react-intl';

import {useAppNavigationHeader} from '@/components/navigation_header/hooks';
import {Table} from '@/screens/full_content/table';

export default function TableRoute() {
  useAppNavigationHeader(useIntl().formatMessage({id: 'mobile.routes.table', defaultMessage: 'Table'}));
  return <Table />;
}
