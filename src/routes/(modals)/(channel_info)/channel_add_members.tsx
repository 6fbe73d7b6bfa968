import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {modalRoute} from '@/components/navigation_header/modal_route';
import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {ChannelAddMembers} from '@/screens/channel_members/add_members';

type Name = typeof Screens.CHANNEL_ADD_MEMBERS;

const route = {
  title: defineMessage({id: 'intro.add_members', defaultMessage: 'Add members'}),
  subtitle: ({displayName}: PropsOf<Name>) => displayName,
  screen: ChannelAddMembers,
};
const Card = cardRoute<Name>(route);
const Modal = modalRoute<Name>({...route, closeTestID: 'close.channel_add_members.button'});

export default function ChannelAddMembersRoute() {
  return usePropsFromParams<Name>().inModal ? <Card /> : <Modal />;
}
