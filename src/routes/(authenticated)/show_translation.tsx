import {cardRoute} from '@/components/navigation_header/card_route';
import type {Screens} from '@/constants/screens';
import {optionMessages} from '@/screens/post_options/shared_options';
import {ShowTranslation} from '@/screens/show_translation';

export default cardRoute<typeof Screens.SHOW_TRANSLATION>({
  title: optionMessages.showTranslation,
  screen: ShowTranslation,
});
