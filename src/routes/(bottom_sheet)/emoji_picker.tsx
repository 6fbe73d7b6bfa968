import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {EmojiPickerScreen} from '@/screens/emoji_picker';

export default function EmojiPickerRoute() {
  return <EmojiPickerScreen {...usePropsFromParams<typeof Screens.EMOJI_PICKER>()} />;
}
