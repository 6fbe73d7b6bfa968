import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {EditCommand} from '@/plugins/tactoras/screens/edit_command';

export default cardRoute<typeof Screens.TACTORA_EDIT_COMMAND>({
  title: defineMessage({id: 'tactoras.edit_command.title', defaultMessage: 'Slash command'}),
  subtitle: ({subtitle}) => subtitle,
  screen: EditCommand,
});
