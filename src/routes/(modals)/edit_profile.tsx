import {modalRoute} from '@/components/navigation_header/modal_route';
import {EditProfile, profileMessages} from '@/screens/account/edit_profile';

export default modalRoute({
  title: profileMessages.title,
  screen: EditProfile,
  closeTestID: 'close.edit_profile.button',
});
