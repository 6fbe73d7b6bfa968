import type {StyleProp, TextStyle} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {useIsTablet} from '@/platform/device';
import {calculateDimensions, getViewPortWidth} from '@/utils/images';
import {getMarkdownImageSize} from '@/utils/markdown';

import type {ImageSize} from '../parser/tree';
import {MessagePicture, metadataOfImage, type ImageProps} from './picture';

type Props = ImageProps & {
  sourceSize?: ImageSize;
  isReplyPost?: boolean;
  layoutWidth?: number;
  layoutHeight?: number;
  errorTextStyle: StyleProp<TextStyle>;
};

const MAX_SIDE = 4096;

/** An image in the text of a message, fitted to the message's width. */
export function MarkdownImage({
  sourceSize,
  isReplyPost = false,
  layoutWidth,
  layoutHeight,
  errorTextStyle,
  ...props
}: Props) {
  const isTablet = useIsTablet();
  const metadata = metadataOfImage(props) ?? Object.values(props.imagesMetadata).at(0);
  const wanted = getMarkdownImageSize(isReplyPost, isTablet, sourceSize, metadata, layoutWidth, layoutHeight);
  const size = calculateDimensions(wanted.height, wanted.width, layoutWidth || getViewPortWidth(isReplyPost, isTablet));
  if (size.width > MAX_SIDE || size.height > MAX_SIDE) {
    return (
      <FormattedText
        id='mobile.markdown.image.too_large'
        defaultMessage='Image exceeds max dimensions of {maxWidth} by {maxHeight}:'
        values={{maxWidth: MAX_SIDE, maxHeight: MAX_SIDE}}
        style={errorTextStyle}
      />
    );
  }
  return <MessagePicture {...props} metadata={metadata} size={size} />;
}
