import {useState} from 'react';

import {getEmojiFirstAlias} from '@/utils/emoji/names';

type Reaction = {emojiName: string; userId: string};

/** Everybody who reacted with the same emoji, under any of its names. */
export type ReactionGroup = {emojiName: string; userIds: string[]};

/** Groups reactions by emoji. Each keeps its place while others come and go, so no chip moves away under a finger. */
export function useReactionGroups(reactions: readonly Reaction[] | undefined): ReactionGroup[] {
  const [shown, setShown] = useState(() => ({reactions, groups: groupReactions(reactions)}));
  if (reactions !== shown.reactions) {
    setShown({reactions, groups: groupReactions(reactions, shown.groups)});
  }
  return shown.groups;
}

function groupReactions(reactions: readonly Reaction[] = [], earlier: readonly ReactionGroup[] = []): ReactionGroup[] {
  const usersByEmoji = new Map(earlier.map(({emojiName}) => [emojiName, new Set<string>()]));
  for (const {emojiName, userId} of reactions) {
    const alias = getEmojiFirstAlias(emojiName);
    usersByEmoji.set(alias, (usersByEmoji.get(alias) ?? new Set<string>()).add(userId));
  }
  return [...usersByEmoji]
    .filter(([, users]) => users.size > 0)
    .map(([emojiName, users]) => ({emojiName, userIds: [...users]}));
}
