import {modalRoute} from '@/components/navigation_header/modal_route';
import type {Screens} from '@/constants/screens';
import {CreateOrEditChannel} from '@/screens/create_or_edit_channel';
import {channelFormTitle} from '@/screens/create_or_edit_channel/heading';

export default modalRoute<typeof Screens.CREATE_OR_EDIT_CHANNEL>({
  title: channelFormTitle,
  screen: CreateOrEditChannel,
  closeTestID: 'close.create_or_edit_channel.button',
});
