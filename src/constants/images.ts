/** The width that a post takes from its pictures; a reply and an attachment each take some more. */
export const VIEWPORT_IMAGE_OFFSET = 93;
export const VIEWPORT_IMAGE_REPLY_OFFSET = 13;
export const VIEWPORT_IMAGE_ATTACHMENT_OFFSET = 28;

export const IMAGE_MAX_HEIGHT = 350;
export const IMAGE_MIN_DIMENSION = 48;

export const MAX_GIF_SIZE = 50_000_000;
export const MAX_RESOLUTION = 7680 * 4320;
