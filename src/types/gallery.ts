/** Something to be seen full screen. Plain data only: it travels as a route's parameter. */
export type GalleryItem = {
  /** Begins with "uid" unless it names a file of the server, or the user of an avatar. */
  id: string;
  type: 'image' | 'video' | 'file' | 'avatar';
  /** A path on this device, or an address. */
  uri: string;
  name: string;
  extension?: string;
  mime_type: string;
  width?: number;
  height?: number;
  size?: number;
  authorId?: string;
  postId?: string;
  channelId?: string;
  postProps?: Record<string, unknown>;
  lastPictureUpdate: number;
  cacheKey: string;
};
