import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {queryReaction} from '@/database/queries/reaction';
import type {RawReaction} from '@/types/reaction';
import type {WebSocketMessage} from '@/types/websocket';

import {parseField} from './parse_field';

export async function handleReactionAddedToPostEvent(serverUrl: string, event: WebSocketMessage) {
  const reaction = parseField<RawReaction>(event, 'reaction');
  if (reaction) {
    const {operator} = getServerDatabaseAndOperator(serverUrl);
    const postsReactions = [{post_id: reaction.post_id, reactions: [reaction]}];
    await operator.handleReactions({postsReactions, skipSync: true, prepareRecordsOnly: false});
  }
}

export async function handleReactionRemovedFromPostEvent(serverUrl: string, event: WebSocketMessage) {
  const reaction = parseField<RawReaction>(event, 'reaction');
  if (reaction) {
    const {database, operator} = getServerDatabaseAndOperator(serverUrl);
    const stored = queryReaction(database, reaction.emoji_name, reaction.post_id, reaction.user_id);
    await operator.removeReactions(await stored.fetch());
  }
}
