import type {DefaultImage} from '@/managers/navigation/openers';
import {usePropsFromParams} from '@/managers/navigation/params';
import {EmojiPickerScreen} from '@/screens/emoji_picker';

export default function EmojiPickerRoute() {
  return <EmojiPickerScreen {...usePropsFromParams<DefaultImage>()} />;
}
