import {defineMessage} from 'react-intl';

import {cardRoute} from '@/components/navigation_header/card_route';
import {modalRoute} from '@/components/navigation_header/modal_route';
import {usePropsFromParams} from '@/managers/navigation/params';
import {ChannelAddMembers} from '@/screens/channel_members/add_members';

type Props = {channelId: string; displayName: string; inModal: boolean};

const route = {
  title: defineMessage({id: 'intro.add_members', defaultMessage: 'Add members'}),
  subtitle: ({displayName}: Props) => displayName,
  screen: ChannelAddMembers,
};
const Card = cardRoute<Props>(route);
const Modal = modalRoute<Props>({...route, closeTestID: 'close.channel_add_members.button'});

export default function ChannelAddMembersRoute() {
  return usePropsFromParams<Props>().inModal ? <Card /> : <Modal />;
}
