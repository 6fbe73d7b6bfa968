import {createContext, type ReactNode, use} from 'react';
import {useWindowDimensions} from 'react-native';
import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import {useNow} from '@/components/dates/use_now';
import {useObserved} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {queryAllCustomEmojis} from '@/database/queries/custom_emoji';
import {observeCanDownloadFiles, observeEnableSecureFilePreview} from '@/database/queries/features';
import {observeIsPostAcknowledgementsEnabled, observeIsPostPriorityEnabled} from '@/database/queries/post_settings';
import {observeIsMilitaryTime} from '@/database/queries/preference';
import {observeCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {inZone} from '@/platform/time';
import {mapCustomEmojiNames} from '@/utils/emoji/names';
import {hasJumboEmojiOnly} from '@/utils/emoji/text';
import {getUserTimezone} from '@/utils/timezone';

const DEFAULTS = {
  appsEnabled: false,
  canDownloadFiles: true,
  enablePostIconOverride: false,
  enablePostUsernameOverride: false,
  enableSecureFilePreview: false,
  hideGuestTags: false,
  isCustomStatusEnabled: false,
  isMilitaryTime: false,
  isPostAcknowledgementEnabled: false,
  isPostPriorityEnabled: false,
  qxBlocksEnabled: false,
  viewer: viewerOf(undefined),
};

export type PostConfig = typeof DEFAULTS;

const NO_NAMES: readonly string[] = [];

const Config = createContext(DEFAULTS);
const CustomEmojiNames = createContext(NO_NAMES);
const IsLandscape = createContext(false);
const Today = createContext(0);

/** Observes, once for all posts of a screen, what they depend on. No post is drawn until that is known. */
export function PostConfigProvider({children}: {children: ReactNode}) {
  const {database} = useServer();
  const config = useObserved(() => observePostConfig(database), [database]);
  const emojiNames = useObserved(
    () => queryAllCustomEmojis(database).observe(['name']).pipe(map(mapCustomEmojiNames)),
    [database],
  );
  const {width, height} = useWindowDimensions();
  const today = useNow((now) => inZone(now, config?.viewer.timezone ?? '').startOfDay().epochMs);
  return config ? (
    <Config value={config}>
      <IsLandscape value={width > height}>
        <CustomEmojiNames value={emojiNames ?? NO_NAMES}>
          <Today value={today}>{children}</Today>
        </CustomEmojiNames>
      </IsLandscape>
    </Config>
  ) : null;
}

export function usePostConfig(): PostConfig {
  return use(Config);
}

/** When the day of the user's calendar began. The list can stay open over midnight. */
export function useToday(): number {
  return use(Today);
}

export function useIsLandscape(): boolean {
  return use(IsLandscape);
}

export function useIsJumboEmoji(message: string): boolean {
  // Only a message that may hold a custom emoji is drawn again when the list of custom emoji changes.
  const names = /:[\w+-]+:/.test(message) ? use(CustomEmojiNames) : NO_NAMES;
  return message !== '' && !/^\s{4}/.test(message) && hasJumboEmojiOnly(message, names);
}

export function observePostConfig(database: Database): Observable<PostConfig> {
  return combineLatest({
    appsEnabled: observeConfigBooleanValue(database, 'FeatureFlagAppsEnabled'),
    canDownloadFiles: observeCanDownloadFiles(database),
    enablePostIconOverride: observeConfigBooleanValue(database, 'EnablePostIconOverride'),
    enablePostUsernameOverride: observeConfigBooleanValue(database, 'EnablePostUsernameOverride'),
    enableSecureFilePreview: observeEnableSecureFilePreview(database),
    hideGuestTags: observeConfigBooleanValue(database, 'HideGuestTags'),
    isCustomStatusEnabled: observeConfigBooleanValue(database, 'EnableCustomUserStatuses'),
    isMilitaryTime: observeIsMilitaryTime(database),
    isPostAcknowledgementEnabled: observeIsPostAcknowledgementsEnabled(database),
    isPostPriorityEnabled: observeIsPostPriorityEnabled(database),
    qxBlocksEnabled: observeConfigBooleanValue(database, 'FeatureFlagQxBlocksEnabled'),
    viewer: observeCurrentUser(database).pipe(map(viewerOf)),
  }).pipe(distinctUntilChanged((a, b) => JSON.stringify(a) === JSON.stringify(b)));
}

/** The values of the current user that posts need. The whole record would redraw them at each change of presence. */
function viewerOf(user: UserModel | undefined) {
  return {
    id: user?.id ?? '',
    username: user?.username ?? '',
    timezone: getUserTimezone(user),
    comments: user?.notifyProps?.comments ?? 'never',
    mentionKeys: user?.mentionKeys,
    highlightKeys: user?.highlightKeys,
  };
}
