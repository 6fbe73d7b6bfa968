import type {ScreenName} from '@/constants/screens';
import {useIsTablet} from '@/platform/device';
import type {PostMetadata} from '@/types/post';
import {getViewPortWidth} from '@/utils/images';

/** The post under whose text something is drawn, and where that post is shown. */
export type PostContext = {
  postId: string;
  channelId: string;
  location: ScreenName;
  imagesMetadata?: PostMetadata['images'];
  isReplyPost: boolean;
  /** 0 where the post's body is not measured. */
  layoutWidth: number;
};

export function usePictureWidth({layoutWidth, isReplyPost}: PostContext): number {
  const isTablet = useIsTablet();
  return layoutWidth || getViewPortWidth(isReplyPost, isTablet);
}
