import {QX_TABLES} from '@/constants/database';
import type {PostModel} from '@/database/models/post';
import type {Database} from '@/database/records/database';
import {sql} from '@/database/records/sql';
import type {PostEmbed, RawPost} from '@/types/post';
import {ensureNumber, isRecord} from '@/utils/type_tests';

type ChangedPost = Partial<RawPost> & {id: string};

/**
 * Prepares the quotes of posts that were edited or deleted. A quote holds a copy of the text, which would outlive the
 * post: offline, nobody could tell that it is out of date.
 */
export async function prepareQuotes(database: Database, changed: readonly ChangedPost[]): Promise<PostModel[]> {
  // SQLite finds the few posts that quote others, so that only these become records.
  const quoting = database.table(QX_TABLES.SERVER.POST).where({deleteAt: 0}, sql`instr(metadata, '"permalink"') > 0`);
  return (await quoting.fetch()).flatMap((post) => {
    const before = Array.isArray(post.metadata?.embeds) ? post.metadata.embeds : [];
    const embeds = before.flatMap((embed) => latestQuote(embed, changed));
    const isSame = embeds.length === before.length && embeds.every((embed, index) => embed === before[index]);
    return isSame ? [] : post.prepareUpdate((row) => (row.metadata = {...row.metadata, embeds}));
  });
}

/** The embed itself unless it quotes an older text. Nothing when the quoted post was deleted. */
function latestQuote(embed: PostEmbed, changed: readonly ChangedPost[]): PostEmbed[] {
  const quote = embed?.type === 'permalink' && isRecord(embed.data) ? embed.data : {};
  const post = changed.find(({id}) => id === quote.post_id);
  if (post?.delete_at) {
    return [];
  }
  const copy = isRecord(quote.post) ? quote.post : {};
  const isOutdated = post && ensureNumber(post.edit_at) > ensureNumber(copy.edit_at);
  return [isOutdated ? {...embed, data: {...quote, post: {...copy, ...post}}} : embed];
}
