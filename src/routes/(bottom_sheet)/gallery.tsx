import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {GalleryScreen} from '@/screens/gallery';

export default function GalleryRoute() {
  return <GalleryScreen {...usePropsFromParams<typeof Screens.GALLERY>()} />;
}
