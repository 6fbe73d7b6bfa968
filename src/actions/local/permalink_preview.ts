import {localAction} from '@/actions/frame';
import {QX_TABLES} from '@/constants/database';
import type {PostModel} from '@/database/models/post';
import type {Database} from '@/database/records/database';
import {sql} from '@/database/records/sql';
import type {PostEmbed, RawPost} from '@/types/post';
import {logDebug, logWarning} from '@/utils/log';
import {ensureNumber, isPresent, isRecord} from '@/utils/type_tests';

/** Prepares the new text for the posts that quote an edited post. Never fails, or the edit would not be stored. */
export async function syncPermalinkPreviewsForEditedPost(database: Database, edited: RawPost): Promise<PostModel[]> {
  const quoting = await findPostsWithPermalinkReferences(database, edited.id);
  if (quoting.length === 0) {
    return [];
  }
  const updated = quoting.map((post) => updatePermalinkMetadata(post, edited.id, edited)).filter(isPresent);
  logDebug(`Updated ${updated.length} permalink previews for edited post ${edited.id}`);
  return updated;
}

/** A quote holds a copy of the text. It goes with the post: offline, nobody could tell that the post is gone. */
export function removeQuotes(serverUrl: string, goneId: string) {
  return localAction('removeQuotes', serverUrl, async ({database, operator}) => {
    const quoting = await findPostsWithPermalinkReferences(database, goneId);
    const changes = quoting.map((post) =>
      post.prepareUpdate((row) => {
        row.metadata = {...row.metadata, embeds: embedsOf(post).filter((embed) => !quoteOf(embed, goneId))};
      }),
    );
    await operator.batchRecords(changes, 'removeQuotes');
    return {};
  });
}

function findPostsWithPermalinkReferences(database: Database, postId: string): Promise<PostModel[]> {
  return queryPostsWithPermalinkReferences(database, postId).catch((error: unknown) => {
    logWarning('Error finding posts with permalink references:', error);
    return [];
  });
}

async function queryPostsWithPermalinkReferences(database: Database, postId: string): Promise<PostModel[]> {
  // SQLite finds the few posts whose metadata contain the id, so that only these become records.
  const candidates = database.table(QX_TABLES.SERVER.POST).where({deleteAt: 0}, sql`instr(metadata, ${postId}) > 0`);
  return (await candidates.fetch()).filter((post) => embedsOf(post).some((embed) => quoteOf(embed, postId)));
}

/** Undefined when the post already quotes this version. */
function updatePermalinkMetadata(post: PostModel, editedId: string, edited: RawPost): PostModel | undefined {
  const before = embedsOf(post);
  const embeds = before.map((embed) => refreshQuote(embed, editedId, edited));
  if (embeds.every((embed, index) => embed === before[index])) {
    return undefined;
  }
  return post.prepareUpdate((row) => {
    row.metadata = {...row.metadata, embeds};
  });
}

function refreshQuote(embed: PostEmbed, editedId: string, edited: RawPost): PostEmbed {
  const quote = quoteOf(embed, editedId);
  const copy = isRecord(quote?.post) ? quote.post : {};
  if (!quote || ensureNumber(edited.edit_at) <= ensureNumber(copy.edit_at)) {
    return embed;
  }
  const {id, message, edit_at, update_at, user_id, create_at, file_ids, metadata} = edited;
  const post = {...copy, id, message, edit_at, update_at, user_id, create_at, file_ids, metadata};
  return {...embed, data: {...quote, post}};
}

function embedsOf({metadata}: PostModel): PostEmbed[] {
  return Array.isArray(metadata?.embeds) ? metadata.embeds : [];
}

function quoteOf(embed: PostEmbed | null, postId: string) {
  return embed?.type === 'permalink' && isRecord(embed.data) && embed.data.post_id === postId ? embed.data : undefined;
}
