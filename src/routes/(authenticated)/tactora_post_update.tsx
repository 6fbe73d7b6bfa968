import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {PostUpdate} from '@/plugins/tactoras/screens/post_update';

export default cardRoute<typeof Screens.TACTORA_POST_UPDATE>({
  title: defineMessage({id: 'tactoras.post_update.title', defaultMessage: 'Post update'}),
  screen: PostUpdate,
});
