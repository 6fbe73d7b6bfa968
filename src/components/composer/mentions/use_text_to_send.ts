import {useMemo} from 'react';
import {firstValueFrom} from 'rxjs';

import {useServer} from '@/database/server_context';
import type {DraftMetadata} from '@/types/draft';
import {getMentionPicks} from '@/utils/marked_text';
import {EMPTY_MENTION_NAME_INDEX, toStoredMentions} from '@/utils/mention_names';

import {observeMentionNameIndex, useMentionNameIndex} from './use_mention_name_index';

/**
 * Gives the text of a draft as it is sent. A draft mentions people by their names, and a sent message by their
 * usernames. The text serves what is drawn. `readText` is for sending: a message that is pasted and sent at once waits
 * until the names are known.
 */
export function useTextToSend(message: string, metadata: DraftMetadata | null | undefined) {
  const {database} = useServer();
  const isNeeded = message.includes('@');
  const known = useMentionNameIndex({isNeeded});
  const text = useMemo(() => toStoredMentions(message, known, getMentionPicks(metadata)), [message, known, metadata]);
  async function readText(): Promise<string> {
    const names =
      isNeeded && known === EMPTY_MENTION_NAME_INDEX && (await firstValueFrom(observeMentionNameIndex(database)));
    return names ? toStoredMentions(message, names, getMentionPicks(metadata)) : text;
  }
  return {text, readText};
}
