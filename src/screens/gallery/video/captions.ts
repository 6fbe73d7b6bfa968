import {buildFileUrl} from '@/actions/remote/file';
import type {TextTrack} from '@/platform/media';
import {ensureString} from '@/utils/type_tests';

/** The post of a recorded call names its captions. The first is shown. */
export function captionsOf(serverUrl: string, postProps: Record<string, unknown> = {}): TextTrack | undefined {
  const first: Record<string, unknown> | undefined = Array.isArray(postProps.captions)
    ? postProps.captions[0]
    : undefined;
  const fileId = ensureString(first?.file_id);
  // The id comes from another person, and becomes part of an address to which the session's token is sent.
  if (!/^[\w-]+$/.test(fileId)) {
    return undefined;
  }
  return {
    title: ensureString(first?.title),
    language: ensureString(first?.language),
    uri: buildFileUrl(serverUrl, fileId),
  };
}
