import {cardRoute} from '@/components/navigation_header/card_route';
import {optionMessages} from '@/screens/post_options/shared_options';
import {ShowTranslation} from '@/screens/show_translation';

export default cardRoute({title: optionMessages.showTranslation, screen: ShowTranslation});
