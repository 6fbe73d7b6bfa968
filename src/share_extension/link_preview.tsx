/*
 * Draws a card with the address of a link and, as far as its page gives them, a title and a
 * picture. The address needs no request and is there from the first render. The picture is a
 * component of its own, which keeps track of failed loads and then shows a frame instead.
 */
import {Text, View} from 'react-native';
import {from} from 'rxjs';

import {BrokenImageFrame} from '@/components/pictures/broken_image_frame';
import {CachedImage} from '@/components/pictures/cached_image';
import {useFailedUris} from '@/components/pictures/use_attempts';
import {useObserved} from '@/database/hooks';
import {pageInfo} from '@/platform/http';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

/**
 * The frame for a broken picture has the same size, so the card keeps its shape. With 11 of
 * padding and 1 of border on both sides, 72 makes 96, the card's maxHeight.
 */
const PICTURE = {width: 72, height: 72};

/** The link that the post will end with. What its page tells comes later, or never. */
export function LinkPreview({url}: {url: string}) {
  const styles = getStyles(useTheme());
  // A failed request becomes undefined, which leaves the card with the address alone. Another url
  // starts another request.
  const page = useObserved(() => from(pageInfo(url).catch(() => undefined)), [url]);
  return (
    <View style={styles.card} testID='share_extension.link'>
      <View style={styles.texts}>
        <Text numberOfLines={2} style={styles.link}>
          {url}
        </Text>
        {page?.title && (
          <Text numberOfLines={1} style={styles.title}>
            {page.title}
          </Text>
        )}
      </View>
      {page?.image && <PagePicture uri={page.image} />}
    </View>
  );
}

function PagePicture({uri}: {uri: string}) {
  const styles = getStyles(useTheme());
  const {hasFailed, noteFailure} = useFailedUris();
  return hasFailed(uri) ? (
    <BrokenImageFrame {...PICTURE} />
  ) : (
    <CachedImage source={{uri}} contentFit='cover' onError={() => noteFailure(uri)} style={styles.picture} />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  card: {
    minHeight: 48,
    maxHeight: 96,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 11,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
  },
  texts: {flex: 1, gap: 4},
  link: {...typography('Body', 200, 'SemiBold'), color: theme.linkColor},
  title: {...typography('Body', 75), color: dimmedColor(theme)},
  picture: {...PICTURE, borderRadius: 4},
}));
