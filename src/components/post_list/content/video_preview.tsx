import {useMemo} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';
import Svg, {Path, Rect} from 'react-native-svg';

import {CachedImageBackground} from '@/components/pictures/cached_image';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {LocalConfig} from '@/constants/local_config';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {imageCacheId} from '@/utils/image_cache_id';
import {calculateDimensions} from '@/utils/images';
import {getYouTubeVideoId} from '@/utils/url/links';
import {onOpenLinkError, tryOpenURL} from '@/utils/url/open';

import {type PostContext, usePictureWidth} from './post_context';

const FULL_SIZE = {width: 500, height: 280};

/** A still of a linked video. The video itself plays outside the app. */
export function VideoPreview({link, context}: {link: string; context: PostContext}) {
  const intl = useIntl();
  const size = calculateDimensions(FULL_SIZE.height, FULL_SIZE.width, usePictureWidth(context) - 6);
  const [uri = `https://${LocalConfig.VideoThumbnailHost}/vi/${getYouTubeVideoId(link)}/hqdefault.jpg`] = Object.keys(
    context.imagesMetadata ?? {},
  );
  const source = useMemo(() => ({uri}), [uri]);
  const play = usePreventDoubleTap(() => tryOpenURL(link, () => onOpenLinkError(intl)));

  return (
    <PressArea
      onPress={() => play()}
      accessibilityLabel={intl.formatMessage({id: 'post_content.play_video', defaultMessage: 'Play video'})}
      style={usePressableOpacityStyle(size)}
    >
      <CachedImageBackground
        id={imageCacheId.videoThumbnail(uri)}
        source={source}
        contentFit='cover'
        style={styles.still}
      >
        <Svg width={69} height={48} style={styles.mark}>
          <Rect width={69} height={48} rx={12} fill='#f00' opacity={0.9} />
          <Path d='M28 14v20l18-10z' fill='#fff' />
        </Svg>
      </CachedImageBackground>
    </PressArea>
  );
}

const styles = StyleSheet.create({
  still: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    backgroundColor: 'rgba(0,0,0,0.24)',
  },
  mark: {position: 'relative'},
});
