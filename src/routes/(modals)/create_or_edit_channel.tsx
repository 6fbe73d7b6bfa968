import {modalRoute} from '@/components/navigation_header/modal_route';
import {CreateOrEditChannel} from '@/screens/create_or_edit_channel';
import {channelFormTitle} from '@/screens/create_or_edit_channel/heading';

export default modalRoute({
  title: channelFormTitle,
  screen: CreateOrEditChannel,
  closeTestID: 'close.create_or_edit_channel.button',
});
