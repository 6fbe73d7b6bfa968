import {useEffect} from 'react';

import {fetchUserOrGroupsByMentionsInBatch} from '@/actions/remote/mention';
import {useObserved} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {namesOfMention, observeMentioned} from '@/database/queries/mention';
import {useServer} from '@/database/server_context';
import {displayUsername} from '@/utils/user';

import type {HighlightKey} from '../transforms/highlights';

type Mention = {
  kind: 'user' | 'group' | 'special' | 'unknown';
  /** What is shown after the "@". */
  name: string;
  /** Text that was matched but does not belong to the name, like the full stop after it. */
  rest: string;
  concernsMe: boolean;
  user?: UserModel;
};

const SPECIAL_MENTION = /\b(all|channel|here)_?\b/i;

/** Finds whom the text after an "@" means. The server is asked about a name that is not stored. */
export function useMention(text: string, mentionKeys?: readonly HighlightKey[]): Mention {
  const {serverUrl, database} = useServer();
  const mentioned = useObserved(() => observeMentioned(database, text), [database, text]);

  const isMissing = mentioned?.kind === 'unknown';
  useEffect(() => {
    if (isMissing) {
      namesOfMention(text).forEach((name) => fetchUserOrGroupsByMentionsInBatch(serverUrl, name));
    }
  }, [isMissing, serverUrl, text]);

  if (mentioned?.kind === 'user') {
    const {user, isMe} = mentioned;
    const concernsMe = mentionKeys?.some(({key}) => key.replace('@', '').toLowerCase() === user.username) ?? isMe;
    return {
      kind: 'user',
      name: displayUsername(user, user.locale),
      rest: text.slice(user.username.length),
      concernsMe,
      user,
    };
  }
  if (mentioned?.kind === 'group') {
    const {name} = mentioned.group;
    return {kind: 'group', name, rest: text.slice(name.length), concernsMe: mentioned.isMine};
  }
  const word = SPECIAL_MENTION.exec(text)?.[1];
  if (word) {
    return {kind: 'special', name: word, rest: text.replace(word, ''), concernsMe: true};
  }
  const {length} = namesOfMention(text).at(-1) ?? text;
  return {kind: 'unknown', name: text.slice(0, length), rest: text.slice(length), concernsMe: false};
}
