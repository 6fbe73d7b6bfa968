import {CachedImage} from '@/components/pictures/cached_image';

type Props = {size: number; shape?: 'round' | 'app'; testID?: string};

const IMAGES = {round: require('../../assets/images/icon.png'), app: require('../../assets/images/logo.png')};
const APP_CORNER = 0.2237;

/** The firm's brand mark. */
export function VeskMark({size, shape = 'round', testID}: Props) {
  return (
    <CachedImage
      source={IMAGES[shape]}
      contentFit='contain'
      cachePolicy='memory'
      style={{width: size, height: size, borderRadius: shape === 'app' ? APP_CORNER * size : 0}}
      testID={testID}
    />
  );
}
