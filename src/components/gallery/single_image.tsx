import type {ReactNode} from 'react';
import {View} from 'react-native';
import Animated from 'react-native-reanimated';

import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {useServerUrl} from '@/database/server_context';
import {lookupMimeType} from '@/utils/file/mime';
import type {Size} from '@/utils/images';
import {extractFilenameFromUrl} from '@/utils/url/parse';

import {useGalleryItem} from './group';
import {openGalleryAtIndex} from './open';

export type SingleImageProps = {
  /** The picture's cache key. It begins with "uid". */
  id: string;
  uri: string;
  size: Size;
  naturalSize?: Size;
  postId?: string;
  location?: string;
  /** The file's name. If not given, it is taken from the address. */
  name?: string;
  isSvg?: boolean;
  disabled?: boolean;
  onLongPress?: () => void;
  children: ReactNode;
};

/** Lets a picture from the web open in a gallery of its own. */
export function SingleImage({id, uri, size, naturalSize = size, ...props}: SingleImageProps) {
  const serverUrl = useServerUrl();
  const galleryIdentifier = `${props.postId}-${id}-${props.location}`;
  const fileName = extractFilenameFromUrl(uri) || 'image.png';
  const name = props.name || fileName;
  const open = () => {
    const {width, height} = naturalSize;
    const file = {uri, name, width, height, mime_type: lookupMimeType(props.isSvg ? 'svg' : fileName)};
    openGalleryAtIndex(serverUrl, galleryIdentifier, 0, [
      {...file, id, cacheKey: id, type: 'image', postId: props.postId, lastPictureUpdate: 0},
    ]);
  };
  const {ref, onGestureEvent, styles} = useGalleryItem(galleryIdentifier, 0, open);
  const pressedStyle = usePressableOpacityStyle();

  return (
    <Animated.View style={[size, styles]}>
      {props.disabled ? (
        props.children
      ) : (
        <PressArea
          onPress={() => onGestureEvent()}
          onLongPress={props.onLongPress}
          accessibilityLabel={name}
          style={pressedStyle}
        >
          <View ref={ref} collapsable={false}>
            {props.children}
          </View>
        </PressArea>
      )}
    </Animated.View>
  );
}
