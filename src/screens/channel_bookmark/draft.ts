import type {RawChannelBookmark} from '@/types/bookmark';

/** What the editor can change of a bookmark. */
export type BookmarkDraft = Pick<RawChannelBookmark, 'display_name' | 'emoji' | 'file_id' | 'image_url' | 'link_url'>;

const FIELDS = ['display_name', 'emoji', 'file_id', 'link_url'] as const;

/** The bookmark needs a title and a target, and must differ from the one that is being edited. */
export function canSave(draft?: BookmarkDraft, original?: BookmarkDraft): boolean {
  if (!draft?.display_name.trim() || !(draft.link_url || draft.file_id)) {
    return false;
  }
  return FIELDS.some((field) => (draft[field] ?? '') !== (original?.[field] ?? ''));
}
