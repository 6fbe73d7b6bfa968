import {defineMessages} from 'react-intl';

import {UserItem} from '@/components/user/user_item';
import {useServer} from '@/database/server_context';
import type {MentionPick} from '@/types/draft';
import type {AnyUser} from '@/utils/fields';
import {mentionPickForUser} from '@/utils/mention_names';
import {AT_MENTION_REGEX, AT_MENTION_SEARCH_REGEX} from '@/utils/mention_patterns';

import {GroupMentionItem, SpecialMentionItem} from '../rows';
import {filled, type Scope, type Section, type Suggestion} from '../suggestion';
import {getMatchTermForAtMention} from '../terms';
import {useServerSearch} from '../use_server_search';
import type {TypedText} from '../use_typed_text';
import {matchesTerm, type Mentionable, searchMentionables} from './mention_search';

/** Called once the name has been put into the field's text. */
export type OnMentionPicked = (pick: MentionPick) => void;

/** In the order in which the sections are shown. */
const titles = defineMessages<Mentionable['section']>({
  teamMembers: {id: 'mobile.suggestion.members', defaultMessage: 'Members'},
  inChannel: {id: 'suggestion.mention.users', defaultMessage: 'Users'},
  agents: {id: 'suggestion.mention.agents', defaultMessage: 'Agents'},
  groups: {id: 'suggestion.mention.groups', defaultMessage: 'Group Mentions'},
  special: {id: 'suggestion.mention.special', defaultMessage: 'Special Mentions'},
  outChannel: {id: 'suggestion.mention.nonmembers', defaultMessage: 'Not in Channel'},
});

/** People, agents and groups after "@", or after "from:" in a search. */
export function useMentionSuggestions(
  text: TypedText,
  scope: Scope,
  isOn: boolean,
  onPicked?: OnMentionPicked,
): Section[] {
  const server = useServer();
  const term = isOn ? getMatchTermForAtMention(text.open, scope.isSearch) : undefined;
  const {found, isLoading} = useServerSearch(term, (wanted) => searchMentionables(server, scope, wanted));
  if (term === undefined) {
    return [];
  }

  /**
   * Writes the name into the text, and notes who was chosen, since another user may have that username or group as a
   * name.
   */
  function mention(name: string, username = name) {
    const start = text.complete(AT_MENTION_REGEX, `@${name}`);
    onPicked?.({name, username, start});
  }

  function takeUser(user: AnyUser, isAgent: boolean) {
    if (scope.isSearch) {
      text.complete(AT_MENTION_SEARCH_REGEX, `from: ${user.username}`);
      return;
    }
    // A display name is inserted only if `onPicked` notes whose it is, so that it can become the username later.
    mention(onPicked && !isAgent ? mentionPickForUser(user).name : user.username, user.username);
  }

  function suggest(entry: Mentionable): Suggestion {
    if (entry.section === 'special') {
      return {key: entry.handle, view: <SpecialMentionItem handle={entry.handle} />, take: () => mention(entry.handle)};
    }
    if (entry.section === 'groups') {
      return {
        key: entry.group.id,
        view: <GroupMentionItem group={entry.group} />,
        take: () => mention(entry.group.name),
      };
    }
    const isAgent = entry.section === 'agents';
    return {
      key: entry.user.id,
      view: <UserItem user={entry.user} isAgent={isAgent} showBadges={isAgent} testID='autocomplete.at_mention_item' />,
      isComplete: scope.isSearch && AT_MENTION_SEARCH_REGEX.exec(text.open)?.[1] === entry.user.username,
      take: () => takeUser(entry.user, isAgent),
    };
  }

  // Until the next answer comes, the last one is narrowed: a quick Enter must not take somebody who no longer fits.
  const fitting = isLoading ? found.filter((entry) => matchesTerm(entry, term)) : found;
  return filled(
    Object.entries(titles).map(([key, title]) => ({
      key,
      title,
      isLoading,
      suggestions: fitting.filter(({section}) => section === key).map(suggest),
    })),
  );
}
