import type {PostEmbed, PostMetadata} from '@/types/post';
import type {Size} from '@/utils/images';
import {safeArrayCast} from '@/utils/json';
import {ensureNumber, ensureString, isRecord, secureGetFromRecord} from '@/utils/type_tests';

export type Embed = Required<PostEmbed>;

/** What a web page says about itself. */
export type Page = {title: string; description: string; siteName: string; url: string; images: PageImage[]};
type PageImage = Size & {url: string};

export function embedsOf(metadata: PostMetadata): Embed[] {
  return safeArrayCast(metadata.embeds)
    .filter(isRecord)
    .map(({type, url, data}) => ({type: ensureString(type), url: ensureString(url), data}));
}

/** The page behind the link of the first embed. */
export function selectOpenGraphData(embeds: Embed[]): Page | undefined {
  const page = embeds
    .filter(({type, url}) => type === 'opengraph' && url === embeds[0].url)
    .map(({data}) => data)
    .find(isRecord);
  return (
    page && {
      title: filledText(page.title),
      description: filledText(page.description),
      siteName: filledText(page.site_name),
      url: filledText(page.url),
      images: safeArrayCast(page.images).filter(isRecord).map(readImage),
    }
  );
}

/** The page's picture that fits the box best, and its size as far as the server or the page tells it. */
export function choosePageImage(offered: PageImage[], measured: PostMetadata['images'], box: Size) {
  const distance = ({width, height}: Size) => Math.hypot(width - box.width, height - box.height);
  const nearest = offered.reduce((best, image) => (distance(image) < distance(best) ? image : best));
  const metadata = secureGetFromRecord(measured, nearest.url);
  const naturalSize = [metadata ?? nearest, Object.values(measured ?? {})[0]].find(
    (size) => size?.width && size.height,
  );
  return {uri: nearest.url, metadata, naturalSize};
}

function readImage({secure_url, url, width, height}: Record<string, unknown>): PageImage {
  return {url: filledText(secure_url) || filledText(url), width: ensureNumber(width), height: ensureNumber(height)};
}

function filledText(value: unknown): string {
  return ensureString(value).trim();
}
