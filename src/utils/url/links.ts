import {Files} from '@/constants/file';
import {LocalConfig} from '@/constants/local_config';

const LINK = String.raw`(?:https?|ftp)://[-A-Z0-9+&\u2019@#/%?=()~_|!:,.;]*[-A-Z0-9+&@#/%=~()_|]`;
const START_LINK = new RegExp(`^${LINK}`, 'i');

const VIDEO_HOST = LocalConfig.VideoHost.replaceAll('.', '\\.');
const VIDEO_SHORT_HOST = LocalConfig.VideoShortHost.replaceAll('.', '\\.');
const VIDEO_PATH = String.raw`v/|(?:embed/)?watch(?:/|.*v=)|embed/|user/[^/]+/u/\d/`;
const VIDEO_LINK = new RegExp(
  String.raw`https?://(?:www\.|m\.)?(?:${VIDEO_HOST}/(?:${VIDEO_PATH})|${VIDEO_SHORT_HOST}/)`,
);
const VIDEO_IDS = [String.raw`${VIDEO_HOST}/watch\?\S*\bv=`, `${VIDEO_HOST}/embed/`, `${VIDEO_SHORT_HOST}/`].map(
  (before) => new RegExp(String.raw`${before}([\w-]{6,11})`),
);

export function extractStartLink(text: string): string {
  return START_LINK.exec(withoutCodeAndImages(text))?.[0] ?? '';
}

export function isImageLink(url: string): boolean {
  const [address] = url.split('?');
  return Files.IMAGE_TYPES.some((type) => address.endsWith(`.${type}`) || address.endsWith(`=${type}`));
}

export function isYoutubeLink(url: string): boolean {
  return VIDEO_LINK.test(url);
}

export function getYouTubeVideoId(url = ''): string {
  return VIDEO_IDS.map((pattern) => pattern.exec(url)?.[1]).find(Boolean) ?? '';
}

function withoutCodeAndImages(text: string): string {
  return text.replace(/`[^`]*`/g, '').replace(/!\[[^\]]*]\([^)]*\)/g, '');
}
