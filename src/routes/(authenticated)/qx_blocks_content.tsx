import {useIntl} from 'react-intl';

import {useAppNavigationHeader} from '@/components/navigation_header/hooks';
import {QxBlocksContent} from '@/screens/full_content/qx_blocks';

export default function QxBlocksContentRoute() {
  useAppNavigationHeader(
    useIntl().formatMessage({id: 'mobile.routes.qx_blocks_content', defaultMessage: 'Scrollable content'}),
  );
  return <QxBlocksContent />;
}
