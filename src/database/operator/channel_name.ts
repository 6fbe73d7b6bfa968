import {General} from '@/constants/general';
import type {RawChannel} from '@/types/channel';

import {composed} from './input';

/** Direct and group conversations are named on this device, after their members. The server must not undo that. */
export function extractChannelDisplayName(
  channel: Pick<RawChannel, 'type' | 'display_name' | 'fake'>,
  stored?: {displayName: string},
): string {
  const given = composed(channel.display_name);
  switch (channel.type) {
    case General.DM_CHANNEL:
      return given.trim() || (stored?.displayName ?? '');
    case General.GM_CHANNEL:
      return channel.fake ? given : stored?.displayName || given;
    default:
      return given;
  }
}
