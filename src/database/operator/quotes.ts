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

/**
 * Prepares the removal of all quotes of deleted posts. They hold a copy of the text, and offline nobody could tell that
 * it should be gone.
 */
export async function prepareDeleteQuotes(database: Database, goneIds: readonly string[]): Promise<PostModel[]> {
  const isGone = (embed: PostEmbed) => goneIds.some((id) => quoteOf(embed, id));
  const quoting = (await queryPostsMentioning(database, '"permalink"').fetch()).filter((post) =>
    embedsOf(post).some(isGone),
  );
  return quoting.map((post) =>
    prepareEmbeds(
      post,
      embedsOf(post).filter((embed) => !isGone(embed)),
    ),
  );
}

function findPostsWithPermalinkReferences(database: Database, postId: string): Promise<PostModel[]> {
  return queryPostsWithPermalinkReferences(database, postId).catch((error: unknown) => {
    logWarning('Error finding posts with permalink references:', error);
    return [];
  });
}

async function queryPostsWithPermalinkReferences(database: Database, postId: string): Promise<PostModel[]> {
  const candidates = await queryPostsMentioning(database, postId).fetch();
  return candidates.filter((post) => embedsOf(post).some((embed) => quoteOf(embed, postId)));
}

/** SQLite finds the few posts whose metadata contain the text, so that only these become records. */
function queryPostsMentioning(database: Database, text: string) {
  return database.table(QX_TABLES.SERVER.POST).where({deleteAt: 0}, sql`instr(metadata, ${text}) > 0`);
}

/** Undefined when the post already quotes this version. */
function updatePermalinkMetadata(post: PostModel, editedId: string, edited: RawPost): PostModel | undefined {
  const before = embedsOf(post);
  const embeds = before.map((embed) => refreshQuote(embed, editedId, edited));
  return embeds.every((embed, index) => embed === before[index]) ? undefined : prepareEmbeds(post, embeds);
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

function prepareEmbeds(post: PostModel, embeds: PostEmbed[]): PostModel {
  return post.prepareUpdate((row) => {
    row.metadata = {...row.metadata, embeds};
  });
}

function embedsOf({metadata}: PostModel): PostEmbed[] {
  return Array.isArray(metadata?.embeds) ? metadata.embeds : [];
}

function quoteOf(embed: PostEmbed | null, postId: string) {
  return embed?.type === 'permalink' && isRecord(embed.data) && embed.data.post_id === postId ? embed.data : undefined;
}
