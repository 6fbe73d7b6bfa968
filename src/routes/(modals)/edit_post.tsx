import {defineMessage} from 'react-intl';

import {modalRoute} from '@/components/navigation_header/modal_route';
import type {Screens} from '@/constants/screens';
import {EditPost} from '@/screens/edit_post';

export default modalRoute<typeof Screens.EDIT_POST>({
  title: defineMessage({id: 'mobile.edit_post.title', defaultMessage: 'Editing Message'}),
  screen: EditPost,
  closeTestID: 'close.edit_post.button',
});
