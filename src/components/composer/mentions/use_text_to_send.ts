import {useMemo} from 'react';

import type {DraftMetadata} from '@/types/draft';
import {getMentionPicks} from '@/utils/marked_text';
import {toStoredMentions} from '@/utils/mention_names';

import {useMentionNameIndex} from './use_mention_name_index';

/** A draft mentions people by their names, and a sent message by their usernames. */
export function useTextToSend(message: string, metadata: DraftMetadata | null | undefined): string {
  const index = useMentionNameIndex({isNeeded: message.includes('@')});
  return useMemo(() => toStoredMentions(message, index, getMentionPicks(metadata)), [message, index, metadata]);
}
