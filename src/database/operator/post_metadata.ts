import {QX_TABLES} from '@/constants/database';
import {recordOrNull} from '@/database/models/sanitisers';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {FileInfo} from '@/types/file';
import type {PostMetadata, RawPost} from '@/types/post';
import {isRecord} from '@/utils/type_tests';

import {prepareCustomEmojis} from './custom_emoji';
import {FILES} from './file';
import {recordsIn} from './input';
import {collectModels} from './models';
import {prepareDeletes, prepareRecords} from './pipeline';
import {prepareReactions} from './reaction';

const {CUSTOM_EMOJI, FILE} = QX_TABLES.SERVER;

/** Metadata may come as JSON text. The post that was given stays as it is: its caller still sends or returns it. */
export function withParsedMetadata(post: RawPost): RawPost {
  if (post.metadata === undefined || isRecord(post.metadata)) {
    return post;
  }
  return {...post, metadata: recordOrNull<PostMetadata>(post.metadata) ?? undefined};
}

/** What stays in the post's own row. */
export function ownMetadata({reactions: _reactions, emojis: _emojis, files: _files, ...own}: PostMetadata) {
  return Object.keys(own).length > 0 ? own : null;
}

/** Reactions, files and custom emoji have tables of their own. A post that names no reactions keeps the stored ones. */
export function prepareMetadataRows(database: Database, posts: readonly RawPost[]) {
  const reactions = posts.flatMap(({id, metadata, update_at}) =>
    Array.isArray(metadata?.reactions) ? {post_id: id, reactions: metadata.reactions, asOf: update_at} : [],
  );
  const emojis = posts.flatMap(({metadata}) => recordsIn(metadata?.emojis, CUSTOM_EMOJI));
  const files = posts.flatMap(filesOf);
  return collectModels(database, [
    prepareReactions(database, reactions),
    prepareRecords(database, FILES, files),
    prepareDeleteUnlistedFiles(database, posts, files),
    prepareCustomEmojis(database, emojis),
  ]);
}

function filesOf({id, metadata}: RawPost): FileInfo[] {
  return recordsIn(metadata?.files, FILE).map((file) => (file.post_id ? file : {...file, post_id: id}));
}

/** An edit can take a file off its post. Where `file_ids` is missing, the files in the metadata stand for it. */
async function prepareDeleteUnlistedFiles(database: Database, posts: readonly RawPost[], files: readonly FileInfo[]) {
  const stored = await database
    .table(FILE)
    .where({postId: oneOf(posts.map(({id}) => id))})
    .fetch();
  if (stored.length === 0) {
    return [];
  }
  const withoutList = new Set<unknown>(posts.filter((post) => !post.file_ids).map(({id}) => id));
  const listed = new Set([
    ...posts.flatMap((post) => post.file_ids ?? []),
    ...files.filter((file) => withoutList.has(file.post_id)).map(({id}) => id),
  ]);
  return prepareDeletes(stored.filter(({id}) => !listed.has(id)));
}
