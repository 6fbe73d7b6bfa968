import type {RawCategory} from '@/types/category';

import {unique} from './lists';

/** A team has one link for each channel, whichever category holds it: moving a channel keeps the link. */
export function makeCategoryChannelId(teamId: string, channelId: string): string {
  return `${teamId}_${channelId}`;
}

/** The category with the channel at its top, and nowhere else in it. */
export function putFirst(category: RawCategory, channelId: string): RawCategory {
  return {...category, channel_ids: unique([channelId, ...category.channel_ids])};
}

export function takeOut(category: RawCategory, channelId: string): RawCategory {
  return {...category, channel_ids: category.channel_ids.filter((id) => id !== channelId)};
}
