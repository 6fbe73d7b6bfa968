import {first} from 'rxjs';

import {remoteAction} from '@/actions/frame';
import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import {SORT_BY_NAME} from '@/constants/emoji';
import {General} from '@/constants/general';
import {HEADER_ACCEPT} from '@/constants/headers';
import {LOOKUPS_AT_ONCE} from '@/constants/network';
import type {ServerDataOperator} from '@/database/operator/server';
import {queryCustomEmojisByName} from '@/database/queries/custom_emoji';
import {observeReturn} from '@/managers/websocket/outage';
import {pictureCache} from '@/platform/images';
import type {RawCustomEmoji} from '@/types/custom_emoji';
import {isPassingFailure} from '@/utils/errors';
import {urlSafeBase64Encode} from '@/utils/ids';
import {chunk} from '@/utils/lists';
import {perServer} from '@/utils/per_server';
import {serverQueue} from '@/utils/server_queue';

const LOOKUP_WAIT_MS = 200;

/** Names that are being asked for, and names that the server does not know. Neither is asked for again for a while. */
const askedNames = perServer(() => new Set<string>());

export function fetchCustomEmojis(
  serverUrl: string,
  page = 0,
  perPage: number = General.PAGE_SIZE_DEFAULT,
  sort: string = SORT_BY_NAME,
) {
  return remoteAction('fetchCustomEmojis', serverUrl, async ({client, operator}) => {
    const data = await client.getCustomEmojis(page, perPage, sort);
    await storeEmojis(client, operator, data);
    return {data};
  });
}

export function searchCustomEmojis(serverUrl: string, term: string) {
  return remoteAction('searchCustomEmojis', serverUrl, async ({client, database, operator}) => {
    const data = await client.searchCustomEmoji(term);
    const names = data.map(({name}) => name);
    const storedIds = await queryCustomEmojisByName(database, names).fetchIds();
    const unknown = data.filter(({id}) => !storedIds.includes(id));
    await storeEmojis(client, operator, unknown);
    return {data};
  });
}

/** For views that meet an unknown name while drawing. Collects names for a moment, and stores the emojis that exist. */
export const fetchCustomEmojiInBatch = serverQueue({waitMs: LOOKUP_WAIT_MS, send: fetchEmojisByNames});

/** After a gap in the events, an emoji may exist that did not before. */
export function forgetUnknownEmojis(serverUrl: string): void {
  askedNames.remove(serverUrl);
}

/** The empty string while the server has no client. */
export function buildCustomEmojiImageUrl(serverUrl: string, emojiId: string): string {
  return NetworkManager.findClient(serverUrl)?.getCustomEmojiImageUrl(emojiId) ?? '';
}

function prefetchCustomEmojiImages(client: Client, emojis: readonly RawCustomEmoji[]): void {
  const headers = client.getRequestHeaders('GET');
  // `CachedImage` does not send this header either. With other headers, it would fetch each picture a second time.
  delete headers[HEADER_ACCEPT];
  const cachePath = urlSafeBase64Encode(client.getBaseRoute());
  emojis.forEach(({id}) => pictureCache.prefetch({uri: client.getCustomEmojiImageUrl(id), headers, cachePath}));
}

/** Most of these names are not emojis but just text between two colons. The server answers those with an error. */
function fetchEmojisByNames(serverUrl: string, names: readonly string[]) {
  return remoteAction('fetchEmojisByNames', serverUrl, async ({client, operator}) => {
    const asked = askedNames.get(serverUrl);
    const wanted = names.filter((name) => !asked.has(name));
    wanted.forEach((name) => asked.add(name));
    const unanswered: string[] = [];
    const askFor = async (name: string) => {
      try {
        const emoji = await client.getCustomEmojiByName(name);
        asked.delete(name);
        return emoji;
      } catch (error) {
        if (isPassingFailure(error)) {
          asked.delete(name);
          unanswered.push(name);
        }
        return [];
      }
    };
    for (const some of chunk(wanted, LOOKUPS_AT_ONCE)) {
      await storeEmojis(client, operator, (await Promise.all(some.map(askFor))).flat());
    }
    if (unanswered.length > 0) {
      observeReturn(serverUrl)
        .pipe(first())
        .subscribe(() => unanswered.forEach((name) => fetchCustomEmojiInBatch(serverUrl, name)));
    }
    return {};
  });
}

async function storeEmojis(client: Client, operator: ServerDataOperator, emojis: readonly RawCustomEmoji[]) {
  if (emojis.length > 0) {
    prefetchCustomEmojiImages(client, emojis);
    await operator.handleCustomEmojis({emojis, prepareRecordsOnly: false});
  }
}
