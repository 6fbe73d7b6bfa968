import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {ChannelRuns} from '@/plugins/tactoras/screens/runs/channel_runs';

export default cardRoute<typeof Screens.TACTORAS_RUNS>({
  title: defineMessage({id: 'tactoras.tactoras_runs.title', defaultMessage: 'Tactora checklists'}),
  subtitle: ({channelName}) => channelName,
  screen: ChannelRuns,
});
