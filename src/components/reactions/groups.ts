import {useState} from 'react';

import {getEmojiFirstAlias} from '@/utils/emoji/names';

type Reaction = {emojiName: string; userId: string};

/** Everybody who reacted with the same emoji, under any of its names. */
export type ReactionGroup = {emojiName: string; userIds: string[]};

/**
 * Groups reactions by emoji. Each keeps its place while others come and go, so no chip moves away under a finger.
 * `changing` names emoji, with blanks between them, whose chips stay until the server has answered.
 */
export function useReactionGroups(reactions: readonly Reaction[] | undefined, changing = ''): ReactionGroup[] {
  const [shown, setShown] = useState(() => ({reactions, changing, groups: groupReactions(reactions, changing)}));
  if (reactions !== shown.reactions || changing !== shown.changing) {
    setShown({reactions, changing, groups: groupReactions(reactions, changing, shown.groups)});
  }
  return shown.groups;
}

function groupReactions(
  reactions: readonly Reaction[] = [],
  changing: string,
  earlier: readonly ReactionGroup[] = [],
): ReactionGroup[] {
  const usersByEmoji = new Map(earlier.map(({emojiName}) => [emojiName, new Set<string>()]));
  for (const {emojiName, userId} of reactions) {
    const alias = getEmojiFirstAlias(emojiName);
    usersByEmoji.set(alias, (usersByEmoji.get(alias) ?? new Set<string>()).add(userId));
  }
  const kept = changing.split(' ').filter(Boolean);
  kept.forEach((name) => usersByEmoji.set(name, usersByEmoji.get(name) ?? new Set()));
  return [...usersByEmoji]
    .filter(([name, users]) => users.size > 0 || kept.includes(name))
    .map(([emojiName, users]) => ({emojiName, userIds: [...users]}));
}
