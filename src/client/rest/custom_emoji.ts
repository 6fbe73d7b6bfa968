import {PER_PAGE_DEFAULT} from '@/constants/headers';
import type {RawCustomEmoji} from '@/types/custom_emoji';
import {buildQueryString} from '@/utils/query_string';

import {ClientBase} from './base';
import {pathSegment} from './path_segment';

export class ClientEmojis extends ClientBase {
  async getCustomEmoji(emojiId: string): Promise<RawCustomEmoji> {
    return this.get(this.getEmojiRoute(emojiId));
  }

  async getCustomEmojiByName(name: string): Promise<RawCustomEmoji> {
    return this.get(`${this.getEmojisRoute()}/name/${pathSegment(name)}`);
  }

  async getCustomEmojis(page = 0, perPage = PER_PAGE_DEFAULT, sort = ''): Promise<RawCustomEmoji[]> {
    const query = buildQueryString({page, per_page: perPage, sort});
    return this.getList(`${this.getEmojisRoute()}${query}`);
  }

  async searchCustomEmoji(term: string, options: {prefix_only?: boolean} = {}): Promise<RawCustomEmoji[]> {
    return this.lookUp(`${this.getEmojisRoute()}/search`, {term, ...options});
  }

  async autocompleteCustomEmoji(name: string): Promise<RawCustomEmoji[]> {
    return this.getList(`${this.getEmojisRoute()}/autocomplete${buildQueryString({name})}`);
  }

  getCustomEmojiImageUrl(emojiId: string): string {
    return this.getAbsoluteUrl(`${this.getEmojiRoute(emojiId)}/image`);
  }
}
