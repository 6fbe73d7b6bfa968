import type {GalleryProps} from '@/components/gallery/open';
import {usePropsFromParams} from '@/managers/navigation/params';
import {GalleryScreen} from '@/screens/gallery';

export default function GalleryRoute() {
  return <GalleryScreen {...usePropsFromParams<GalleryProps>()} />;
}
