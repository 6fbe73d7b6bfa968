import {usePropsFromParams} from '@/managers/navigation/params';
import {PostPriorityPicker, type PostPriorityPickerProps} from '@/screens/post_priority_picker';

export default function PostPriorityPickerRoute() {
  return <PostPriorityPicker {...usePropsFromParams<PostPriorityPickerProps>()} />;
}
