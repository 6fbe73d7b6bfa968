import {firstValueFrom} from 'rxjs';

import {localAction} from '@/actions/frame';
import {QX_TABLES} from '@/constants/database';
import {PostTypes} from '@/constants/post';
import type {DraftModel} from '@/database/models/draft';
import {observeBoRConfig} from '@/database/queries/post_settings';
import {getCurrentUserId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import {name, sql} from '@/database/records/sql';
import {withMentionPicks} from '@/utils/marked_text';
import {EMPTY_MENTION_NAME_INDEX, toDisplayMentions} from '@/utils/mention_names';

import {restoreDraft} from './draft_text';

type KeptTexts = {
  serverUrl: string;
  userId: string;
  texts: Pick<DraftModel, 'channelId' | 'rootId' | 'message' | 'files' | 'metadata' | 'type' | 'updateAt'>[];
};

const {DRAFT, POST} = QX_TABLES.SERVER;

/** In memory alone, because nothing may stay on the device of somebody who does not come back. */
let kept: KeptTexts[] = [];

/** For a session that the server has ended, without asking the user. Attached files go with the session. */
export function keepUnsentTexts(serverUrl: string) {
  return localAction('keepUnsentTexts', serverUrl, async ({database}) => {
    const borConfig = {...(await firstValueFrom(observeBoRConfig(database))), enabled: true};
    const unsent = await database
      .table(POST)
      .where({}, sql`${name('pendingPostId')} = ${name('id')}`)
      .sortBy('createAt', 'desc')
      .fetch();
    for (const {channelId, rootId, message, metadata, type} of unsent) {
      const {text, picks} = toDisplayMentions(message, EMPTY_MENTION_NAME_INDEX);
      const choices = {...metadata, ...(type === PostTypes.BURN_ON_READ && {borConfig})};
      const draft = {message: text, files: [], metadata: withMentionPicks(choices, picks)};
      await restoreDraft({serverUrl, channelId, rootId}, draft);
    }
    const drafts = await database.table(DRAFT).where({}).fetch();
    const texts = drafts
      .filter(({message}) => message)
      .map(({channelId, rootId, message, metadata, type, updateAt}) => ({
        channelId,
        rootId,
        message,
        files: [],
        metadata,
        type,
        updateAt,
      }));
    kept = [...withoutServer(serverUrl), {serverUrl, userId: await getCurrentUserId(database), texts}];
    return {};
  });
}

/** Whoever signs in at the server ends the keeping, but only the same user gets the texts back. */
export function prepareKeptTexts(database: Database, serverUrl: string, userId: string): Model[] {
  const found = kept.find((one) => one.serverUrl === serverUrl && one.userId === userId);
  kept = withoutServer(serverUrl);
  return (found?.texts ?? []).map((text) => database.table(DRAFT).prepareCreate((row) => Object.assign(row, text)));
}

function withoutServer(serverUrl: string): KeptTexts[] {
  return kept.filter((one) => one.serverUrl !== serverUrl);
}
