import {calculateDimensions} from '@/utils/images';

import {MessagePicture, metadataOfImage, type ImageProps} from './picture';

const MAX_SIDE = 100;

export function MarkTableImage(props: ImageProps) {
  const metadata = metadataOfImage(props);
  const size = calculateDimensions(metadata?.height, metadata?.width, MAX_SIDE, MAX_SIDE);
  return <MessagePicture {...props} metadata={metadata} size={size} />;
}
