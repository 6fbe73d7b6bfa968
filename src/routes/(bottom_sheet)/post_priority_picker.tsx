import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {PostPriorityPicker} from '@/screens/post_priority_picker';

export default function PostPriorityPickerRoute() {
  return <PostPriorityPicker {...usePropsFromParams<typeof Screens.POST_PRIORITY_PICKER>()} />;
}
