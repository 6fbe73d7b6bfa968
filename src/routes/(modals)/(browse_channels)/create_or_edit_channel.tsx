import {cardRoute} from '@/components/navigation_header/card_route';
import {CreateOrEditChannel} from '@/screens/create_or_edit_channel';
import {channelFormTitle} from '@/screens/create_or_edit_channel/heading';

export default cardRoute({title: channelFormTitle, screen: CreateOrEditChannel});
