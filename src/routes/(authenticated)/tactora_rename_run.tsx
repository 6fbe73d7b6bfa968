import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {RenameRun} from '@/plugins/tactoras/screens/rename_run';

export default cardRoute<typeof Screens.TACTORA_RENAME_RUN>({
  title: defineMessage({id: 'tactoras.tactora_run.rename.title', defaultMessage: 'Rename tactora run'}),
  screen: RenameRun,
});
