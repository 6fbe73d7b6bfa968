import {map, type Observable} from 'rxjs';

import {AGENT_POST_TYPES} from '@/constants/agent';
import {QX_TABLES} from '@/constants/database';
import type {PostModel} from '@/database/models/post';
import {observeSystemText} from '@/database/queries/system_value';
import {above, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {select} from '@/utils/select';
import {isMinimumServerVersion} from '@/utils/server_version';

import {isPostRequester} from './agent_post';

/** Whether the server's plugin is new enough for conversations with agents. */
export function observeIsAgentsEnabled(database: Database): Observable<boolean> {
  return select(
    observeSystemText(database, 'AGENTS_VERSION'),
    (version) => version !== '' && isMinimumServerVersion(version, 1, 4, 0),
  );
}

/** What agents have answered this user in the channel after the time `since`. */
export function observeAnswers(
  database: Database,
  {channelId, userId, since}: {channelId: string; userId: string; since: number},
): Observable<PostModel[]> {
  const {LLMBOT, LLM_POSTBACK} = AGENT_POST_TYPES;
  return database
    .table(QX_TABLES.SERVER.POST)
    .where({channelId, type: oneOf<string>([LLMBOT, LLM_POSTBACK]), createAt: above(since)})
    .observe()
    .pipe(map((posts) => posts.filter((post) => isPostRequester(post, userId))));
}
