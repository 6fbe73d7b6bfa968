import {QX_TABLES} from '@/constants/database';
import {PostTypes} from '@/constants/post';
import {noneOf, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import {name, sql} from '@/database/records/sql';
import type {DraftMetadata} from '@/types/draft';
import {unique} from '@/utils/lists';
import {joinMarkedTexts, markedTextOf, withMentionPicks} from '@/utils/marked_text';
import {EMPTY_MENTION_NAME_INDEX, toDisplayMentions} from '@/utils/mention_names';

import type {DraftModel} from './draft';
import type {PostModel} from './post';

const {DRAFT, FILE, POST} = QX_TABLES.SERVER;

/** When a thread is deleted, the user's unsent replies stay as a draft that says why it cannot be sent. */
export async function prepareRepliesOfDeletedThreads(
  database: Database,
  deleted: readonly {id: string}[],
): Promise<Model[]> {
  const ids = deleted.map(({id}) => id);
  const rootId = oneOf(ids);
  const isUnsent = sql`${name('pendingPostId')} = ${name('id')}`;
  const [drafts, unsent] = await Promise.all([
    database.table(DRAFT).where({rootId}).fetch(),
    database
      .table(POST)
      .where({rootId, id: noneOf(ids)}, isUnsent)
      .sortBy('createAt')
      .fetch(),
  ]);
  const changes = unique([...drafts, ...unsent].map((row) => row.rootId)).map((root) =>
    prepareReturnedDraft(
      database,
      unsent.filter((post) => post.rootId === root),
      drafts.find((draft) => draft.rootId === root),
      {isThreadDeleted: true},
    ),
  );
  return (await Promise.all(changes)).flat();
}

/** Turns the unsent messages of a channel or thread into its draft, in front of what has been written there since. */
export async function prepareReturnedDraft(
  database: Database,
  unsent: readonly PostModel[],
  draft: DraftModel | undefined,
  marks: DraftMetadata = {},
): Promise<Model[]> {
  const files = await database
    .table(FILE)
    .where({postId: oneOf(unsent.map(({id}) => id))})
    .fetch();
  const texts = unsent.map(({message}) => toDisplayMentions(message, EMPTY_MENTION_NAME_INDEX));
  const {text, picks} = [...texts, markedTextOf(draft)].reduce(joinMarkedTexts);
  const fields = {
    message: text,
    files: [
      ...files.map((file) => ({...file.toFileInfo(unsent[0].userId), post_id: undefined, clientId: file.id})),
      ...(draft?.files ?? []),
    ],
    metadata: {...withMentionPicks(draft?.metadata, picks), ...marks},
    // The list of drafts recognises a message that burns on read by this type.
    ...(marks.borConfig && {type: PostTypes.BURN_ON_READ}),
    updateAt: Date.now(),
  };
  if (draft && fields.message === '' && fields.files.length === 0) {
    return [draft.prepareDestroyPermanently()];
  }
  const {channelId, rootId} = draft ?? unsent[0];
  return [
    draft
      ? draft.prepareUpdate((row) => Object.assign(row, fields))
      : database
          .table(DRAFT)
          .prepareCreate((row) => Object.assign(row, {channelId, rootId, type: unsent[0].type}, fields)),
    ...[...unsent, ...files].map((row) => row.prepareDestroyPermanently()),
  ];
}
