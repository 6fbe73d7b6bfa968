import {use, useState} from 'react';
import {View} from 'react-native';

import {BrokenImageFrame} from '@/components/pictures/broken_image_frame';
import {WebPicture} from '@/components/pictures/web_picture';
import {useObserved} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {useServer} from '@/database/server_context';
import {useIsTablet} from '@/platform/device';
import {getViewPortWidth, type Size} from '@/utils/images';
import {isSvgImage, removeImageProxyForKey} from '@/utils/markdown';
import {secureGetFromRecord} from '@/utils/type_tests';

import {QxBlocksLayoutWidthContext, useBlockSetting} from '../context';
import type {QxImage} from '../model';
import {computeQxBlocksImageLayout} from './image_layout';

const ALIGNMENT = {left: 'flex-start', center: 'center', right: 'flex-end'} as const;

export function ImageBlock(block: QxImage) {
  const url = block.url.trim();
  return url ? (
    <View style={{alignItems: ALIGNMENT[block.horizontal_alignment ?? 'left']}}>
      <QxBlocksImage key={url} {...block} url={url} />
    </View>
  ) : null;
}

function QxBlocksImage(block: QxImage) {
  const {url} = block;
  const {database} = useServer();
  const {postId, location, imagesMetadata} = useBlockSetting();
  const availableWidth = Math.min(use(QxBlocksLayoutWidthContext) || Infinity, getViewPortWidth(false, useIsTablet()));
  const [reported, setReported] = useState<Size>();
  const allowsSvg = useObserved(() => observeConfigBooleanValue(database, 'EnableSVGs'), [database]);

  const metadata =
    secureGetFromRecord(imagesMetadata, removeImageProxyForKey(url)) ?? secureGetFromRecord(imagesMetadata, url);
  const naturalSize = [metadata, reported].find((known) => known?.width && known.height);
  const size = computeQxBlocksImageLayout(block, availableWidth, naturalSize);
  const broken = block.is_ornament ? null : <BrokenImageFrame {...size} />;

  if (allowsSvg === undefined) {
    return <View style={size} />;
  }
  if (isSvgImage(metadata, url) && !allowsSvg) {
    return broken;
  }
  return (
    <WebPicture
      uri={url}
      name={block.alt_text}
      size={size}
      naturalSize={naturalSize}
      metadata={metadata}
      isRound={block.image_style === 'person'}
      postId={postId}
      location={location}
      onLoad={naturalSize ? undefined : setReported}
      broken={broken}
    />
  );
}
