import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {WebPicture} from '@/components/pictures/web_picture';
import {Preferences} from '@/constants/preference';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observePreferenceAsBool} from '@/database/queries/preference';
import {useServer} from '@/database/server_context';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';
import {calculateDimensions} from '@/utils/images';

import {choosePageImage, type Embed, type Page, selectOpenGraphData} from './embeds';
import {LinkArea} from './link_area';
import {type PostContext, usePictureWidth} from './post_context';

const PADDING = 10;
const USUAL_IMAGE_HEIGHT = 150;
const MAX_WIDTH = 520;

/** A card about the page behind a post's first link. */
export function Opengraph({embeds, context}: {embeds: Embed[]; context: PostContext}) {
  const styles = getStyles(useTheme());
  const page = useShownPage(embeds);
  if (!page) {
    return null;
  }
  const link = embeds[0].url;
  return (
    <View style={styles.card} testID='link_preview'>
      {page.siteName ? (
        <Text numberOfLines={1} style={styles.detail}>
          {page.siteName}
        </Text>
      ) : null}
      <LinkArea link={link}>
        <Text numberOfLines={3} style={styles.title}>
          {page.title || page.url || link}
        </Text>
      </LinkArea>
      {page.description ? (
        <Text numberOfLines={5} style={[styles.detail, styles.description]}>
          {page.description}
        </Text>
      ) : null}
      {page.images.length > 0 && context.imagesMetadata && <OpengraphImage page={page} context={context} />}
    </View>
  );
}

/** The short form of the card, for a link in a quoted post. */
export function ExternalLinkPreview({embeds}: {embeds: Embed[]}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const page = useShownPage(embeds);
  if (!page) {
    return null;
  }
  const link = embeds[0].url;
  return (
    <LinkArea link={link} style={[styles.card, styles.compact]} testID='external-link-preview'>
      <Text numberOfLines={2} style={styles.title}>
        {page.title ||
          page.siteName ||
          intl.formatMessage({id: 'mobile.permalink_preview.external_link', defaultMessage: 'External Link'})}
      </Text>
      <Text numberOfLines={1} style={styles.detail}>
        {page.description || link}
      </Text>
    </LinkArea>
  );
}

/** The page to preview, unless the server or the reader has switched previews off. */
function useShownPage(embeds: Embed[]): Page | undefined {
  const {database} = useServer();
  const switches = useObservedAll(
    () => ({
      isAllowed: observeConfigBooleanValue(database, 'EnableLinkPreviews'),
      isWanted: observePreferenceAsBool(
        database,
        Preferences.CATEGORIES.DISPLAY_SETTINGS,
        Preferences.LINK_PREVIEW_DISPLAY,
        true,
      ),
    }),
    [database],
  );
  return switches?.isAllowed && switches.isWanted ? selectOpenGraphData(embeds) : undefined;
}

function OpengraphImage({page, context}: {page: Page; context: PostContext}) {
  const box = {width: Math.min(usePictureWidth(context), MAX_WIDTH) - 2 * (PADDING + 1), height: USUAL_IMAGE_HEIGHT};
  const image = choosePageImage(page.images, context.imagesMetadata, box);
  const {naturalSize} = image;
  const size = naturalSize ? calculateDimensions(naturalSize.height, naturalSize.width, box.width) : box;
  return (
    <View style={getStyles(useTheme()).picture}>
      <WebPicture {...image} size={size} postId={context.postId} location={context.location} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  card: {
    maxWidth: MAX_WIDTH,
    gap: 6,
    padding: PADDING,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
  },
  compact: {gap: 2},
  title: {...typography('Body', 100, 'SemiBold'), color: theme.linkColor},
  detail: {...typography('Body', 75), color: dimmedColor(theme)},
  description: textSize(13, 18),
  picture: {marginTop: 4},
}));
