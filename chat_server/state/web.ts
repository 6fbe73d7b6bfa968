import {LocalConfig} from '@/constants/local_config';
import type {PostEmbed, PostImage, RawPost} from '@/types/post';

import type {ChatState} from './state';

type Page = {title: string; site_name: string; description?: string; picture?: PictureName};
type PictureName = keyof typeof WEB_PICTURES;

/** The practice server uses no network. This is all that it knows of the web, and it serves these pictures itself. */
export const WEB_PICTURES = {
  'bay.png': {width: 600, height: 315},
  'sunset.png': {width: 480, height: 360},
};

export const VIDEO_LINK = `https://${LocalConfig.VideoShortHost}/practice001`;

const PAGES = new Map<string, Page>([
  [
    'https://example.com/travel/ha-long',
    {
      site_name: 'Slow Travel',
      title: 'Two days in Hạ Long Bay, away from the big boats',
      description: 'Where to rent a kayak, which caves are empty in the morning, and why October is the month to go.',
      picture: 'bay.png',
    },
  ],
  [
    'https://example.com/checklist',
    {
      site_name: 'VESK Handbook',
      title: 'Release checklist',
      description: 'Twelve things to tick before a version goes out.',
    },
  ],
  [
    'https://example.com/roadmap',
    {site_name: 'VESK Handbook', title: 'Roadmap', description: 'What we build next, and why.'},
  ],
  [VIDEO_LINK, {site_name: 'Videos', title: 'Sunset over the bay', picture: 'sunset.png'}],
]);

export function pictureAddress({config}: ChatState, name: string): string {
  return `${config.SiteURL}/plugins/practice/pictures/${name}`;
}

/** The preview for the first link of a message. */
export function linkEmbedsOf(state: ChatState, message: string): PostEmbed[] {
  const url = /https?:\/\/[^\s)>]*[^\s)>.,!?]/.exec(message)?.[0] ?? '';
  if (Object.keys(WEB_PICTURES).some((name) => pictureAddress(state, name) === url)) {
    return [{type: 'image', url}];
  }
  const page = PAGES.get(url);
  if (!page) {
    return [];
  }
  const {picture, ...texts} = page;
  const images = picture ? [{url: pictureAddress(state, picture), ...WEB_PICTURES[picture]}] : [];
  return [{type: 'opengraph', url, data: {...texts, url, images}}];
}

/** The measures of the pictures that a post or its preview names, by address. */
export function imagesOf(state: ChatState, post: RawPost, embeds: PostEmbed[]): Record<string, PostImage> | undefined {
  const text = JSON.stringify([post.message, post.props, embeds]);
  const images = Object.entries(WEB_PICTURES)
    .map(([name, size]) => [pictureAddress(state, name), {...size, format: 'png', frame_count: 0}] as const)
    .filter(([address]) => text.includes(address));
  return images.length > 0 ? Object.fromEntries(images) : undefined;
}
