import {updatePostTranslation} from '@/actions/local/post';
import {getCurrentUserLocale} from '@/actions/local/user';
import type {PostTranslation} from '@/types/post';
import type {WebSocketMessage} from '@/types/websocket';
import {secureGetFromRecord} from '@/utils/type_tests';

type TranslationData = {
  object_id: string;
  /** By locale. `translation` is JSON text. */
  translations?: Record<string, {state: PostTranslation['state']; translation?: string; src_lang?: string}>;
};

export async function handlePostTranslationUpdatedEvent(serverUrl: string, {data}: WebSocketMessage<TranslationData>) {
  const locale = await getCurrentUserLocale(serverUrl);
  const entry = secureGetFromRecord(data.translations, locale);
  if (entry) {
    const object: PostTranslation['object'] = entry.translation ? JSON.parse(entry.translation) : undefined;
    const translation = {object, state: entry.state, source_lang: entry.src_lang};
    await updatePostTranslation(serverUrl, data.object_id, locale, translation);
  }
}
