import {modalRoute} from '@/components/navigation_header/modal_route';
import type {Screens} from '@/constants/screens';
import {ChannelInfo} from '@/screens/channel_info';

export default modalRoute<typeof Screens.CHANNEL_INFO>({
  title: ({title}) => title,
  screen: ChannelInfo,
  closeTestID: 'close.channel_info.button',
});
