/*
 * Stores a custom emoji and its picture, then announces it without an audience, so the event is
 * meant for everybody.
 */
import type {RawCustomEmoji} from '@/types/custom_emoji';

import {publish} from './events';
import {newId} from './ids';
import type {ChatState} from './state';

export function createEmoji(state: ChatState, name: string, png: Buffer): RawCustomEmoji {
  const now = state.clock.now();
  const emoji = state.emojis.save({
    id: newId(),
    name,
    creator_id: '',
    create_at: now,
    update_at: now,
    delete_at: 0,
  });
  // Stored before the event goes out, so the picture exists once listeners run.
  state.pictures.set(emoji.id, {bytes: png, mimeType: 'image/png'});
  publish(state, 'emoji_added', {emoji: JSON.stringify(emoji)});
  return emoji;
}
