import type {IntlShape} from 'react-intl';

import {PostTypes} from '@/constants/post';
import {formForReader} from '@/utils/intl';
import {unique} from '@/utils/lists';
import type {UserActivityMessageData} from '@/utils/user_activity';

import {postTypeMessages} from './activity_messages';

type Person = {id: string; username: string};

/** `names` and `actor` are written as mentions ("@max"), except for the viewer, whose "You" comes first. */
export type ActivitySentence = {key: string; postType: string; actor: string; names: string[]; includesViewer: boolean};

type Reader = {viewer: Person; users: readonly Person[]; showJoinLeave: boolean; intl: IntlShape};

export function activitySentences(
  entries: readonly UserActivityMessageData[],
  {viewer, users, showJoinLeave, intl}: Reader,
): ActivitySentence[] {
  const you = intl.formatMessage({id: 'combined_system_message.you', defaultMessage: 'You'});
  const someone = intl.formatMessage({id: 'channel_loader.someone', defaultMessage: 'Someone'});
  const {'combined_system_message.you_as_actor': ownForm} = intl.messages;
  const youAsActor = typeof ownForm === 'string' ? ownForm : you.toLowerCase();
  const isViewer = (user?: string) => user === viewer.id || user === viewer.username;
  const mentionOf = (user?: string) => {
    const known = users.find(({id}) => id === user) ?? users.find(({username}) => username === user);
    return known && `@${known.username}`;
  };

  const shown = entries.filter(({actorId, userIds}) => showJoinLeave || isViewer(actorId) || userIds.some(isViewer));
  return gatherRemovals(shown)
    .filter(({userIds}) => userIds.length > 0)
    .map(({postType, actorId, userIds}) => {
      const includesViewer = userIds.some(isViewer);
      const others = userIds.filter((user) => !isViewer(user)).map((user) => mentionOf(user) ?? someone);
      const actor = isViewer(actorId) ? youAsActor : (mentionOf(actorId) ?? '');
      return {
        key: `${postType}${actorId ?? ''}`,
        postType,
        actor,
        names: includesViewer ? [you, ...others] : others,
        includesViewer,
      };
    });
}

/** The sentence with all its names, as markdown. */
export function formatActivity(sentence: ActivitySentence, intl: IntlShape): string {
  const {postType, actor, names, includesViewer} = sentence;
  const {one, one_you, two, many_expanded} = postTypeMessages[postType];
  if (names.length === 1) {
    return intl.formatMessage(includesViewer ? one_you : one, {firstUser: names[0], actor});
  }
  const message = formForReader(names.length === 2 ? two : many_expanded, includesViewer, intl);
  const [firstUser, secondUser] = names;
  return intl.formatMessage(message, {
    firstUser,
    secondUser,
    users: names.slice(0, -1).join(', '),
    lastUser: names.at(-1),
    actor,
  });
}

/** A removal does not say who did it, so all removals are joined into one sentence, which comes last. */
function gatherRemovals(entries: UserActivityMessageData[]): UserActivityMessageData[] {
  const postType = PostTypes.REMOVE_FROM_CHANNEL;
  const removed = entries.flatMap((entry) => (entry.postType === postType ? entry.userIds : []));
  return [...entries.filter((entry) => entry.postType !== postType), {postType, userIds: unique(removed)}];
}
