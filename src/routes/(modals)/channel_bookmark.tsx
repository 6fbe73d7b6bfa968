import {modalRoute} from '@/components/navigation_header/modal_route';
import type {Screens} from '@/constants/screens';
import {ChannelBookmarkScreen} from '@/screens/channel_bookmark';

export default modalRoute<typeof Screens.CHANNEL_BOOKMARK>({
  title: ({title}, intl) =>
    title ?? intl.formatMessage({id: 'screens.channel_bookmark_add', defaultMessage: 'Add a bookmark'}),
  screen: ChannelBookmarkScreen,
  closeTestID: 'close.channel_bookmark.button',
});
