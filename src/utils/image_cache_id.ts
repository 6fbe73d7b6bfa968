import {urlSafeBase64Encode} from './ids';

const byUrl = (kind: string) => (url: string) => `${kind}-${urlSafeBase64Encode(url)}`;

/** The `id` of a `CachedImage`. An id that holds the time of the last update makes a changed picture a new entry. */
export const imageCacheId = {
  attachmentAuthorIcon: byUrl('attachment-author-icon'),
  attachmentFooterIcon: byUrl('attachment-footer-icon'),
  attachmentThumbnail: byUrl('attachment-thumbnail'),
  bookmark: byUrl('bookmark-image'),
  menuRow: byUrl('slide-up-panel-item'),
  optionIcon: byUrl('option-icon'),
  overrideIconOfPost: (postId: string) => `user-override-icon-${postId}`,
  overrideIconOfUrl: byUrl('user-override-icon'),
  slashCommand: byUrl('slash'),
  teamIcon: (teamId: string, lastIconUpdate: number) => `team-icon-${teamId}-${lastIconUpdate}`,
  user: (userId: string, lastPictureUpdate: number) => `user-${userId}-${lastPictureUpdate}`,
  videoThumbnail: byUrl('video-thumbnail'),
  webPicture: byUrl('uid'),
};
