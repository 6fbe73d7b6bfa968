// Sizes are in density-independent points.
import {device} from '@/platform/device';

export const BOTTOM_TAB_HEIGHT = 52;
export const BOTTOM_TAB_ICON_SIZE = 31.2;
export const BOTTOM_TAB_PROFILE_PHOTO_SIZE = 22;
export const BOTTOM_TAB_STATUS_SIZE = 12;

/** A row of a menu or of a list of options, without a description. */
export const ITEM_HEIGHT = 24 + aroundText(24);

export const PROFILE_PICTURE_SIZE = 32;
export const PROFILE_PICTURE_EMOJI_SIZE = 28;

export const TEAM_SIDEBAR_WIDTH = 72;
export const TABLET_HEADER_HEIGHT = aroundText(48);
export const TABLET_SIDEBAR_WIDTH = 320;

export const DEFAULT_HEADER_HEIGHT = aroundText(56);
export const LARGE_HEADER_TITLE_HEIGHT = aroundText(60);
export const SUBTITLE_HEIGHT = aroundText(24);
export const SEARCH_INPUT_HEIGHT = aroundText(40);
export const SEARCH_INPUT_MARGIN = 5;

export const JOIN_CALL_BAR_HEIGHT = aroundText(40);
export const CURRENT_CALL_BAR_HEIGHT = aroundText(60);
export const CALL_ERROR_BAR_HEIGHT = aroundText(52);
export const CALL_NOTIFICATION_BAR_HEIGHT = aroundText(40);

export const ANNOUNCEMENT_BAR_HEIGHT = aroundText(40);
export const BOOKMARKS_BAR_HEIGHT = aroundText(48);
export const CHANNEL_BANNER_HEIGHT = aroundText(26);

export const CLASSIFICATION_BANNER_HEIGHT = aroundText(20);
export const CLASSIFICATION_BANNER_MARGIN_BOTTOM = 5;
export const CLASSIFICATION_BANNER_MARGIN_HORIZONTAL = 8;
export const CLASSIFICATION_BANNER_TOTAL_HEIGHT = CLASSIFICATION_BANNER_HEIGHT + CLASSIFICATION_BANNER_MARGIN_BOTTOM;
export const CLASSIFICATION_BANNER_RADIUS = 4;

export const NOT_EDGE_TO_EDGE_BOTTOM_SHEET_MARGIN = 24;
export const HOME_PADDING = {paddingLeft: 18, paddingRight: 20} as const;

/** The most rows, fields or buttons to draw of one thing that somebody else has sent. More would hold up the app. */
export const MAX_DRAWN_PARTS = 200;
/** The most characters to draw of all these parts together. */
export const MAX_DRAWN_CHARACTERS = 16_000;

export const DATA_SOURCE_USERS = 'users';
export const DATA_SOURCE_CHANNELS = 'channels';
export const DATA_SOURCE_DYNAMIC = 'dynamic';

/** For pages whose parts reach to the edges of a phone. */
export const COLUMN = {width: '100%', maxWidth: 720, alignSelf: 'center'} as const;

/** The content of a page of rows or fields. On a wide screen, a switch would otherwise stand far from its label. */
export const PAGE_COLUMN = {...COLUMN, paddingHorizontal: 20} as const;

/** The same column for a screen that is one list, whose rows bring their own padding. */
export const LIST_COLUMN = {...COLUMN, flex: 1} as const;

/** For what a message says or somebody searches for. In a wide window, the eye loses its place on longer lines. */
export function readableWidth() {
  return device.isDesk() && {maxWidth: 880};
}

/** The height of what holds a line or two, for texts of the usual size. It grows with larger ones. */
export function aroundText(height: number): number {
  return height * Math.max(1, device.textScale);
}
