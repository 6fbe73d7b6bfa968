import {CLASSIFICATION_BANNER_CACHE_TTL} from '@/constants/classification';
import {MINUTE} from '@/constants/durations';
import {Events} from '@/constants/events';
import {events} from '@/platform/events';
import {getDefaultThemeByAppearance} from '@/theme/defaults';

import {ExpiringMap} from './expiring_map';
import {perServer} from './per_server';
import {select} from './select';
import {createServerStore, createStore} from './store';

const RECENTLY_UNSAVED_LIFETIME = 2 * MINUTE;

export type ManagedCategoryPropertyIds = {groupId: string; fieldId: string};

/**
 * What several subjects remember while the app's process lives. Add nothing here: a subject's own module remembers what
 * it needs, in `perServer` or `createServerStore`. The members may be passed on as functions.
 */
export class EphemeralStoreSingleton {
  // While the client changes something itself, the websocket handlers skip the echo of that change. For what the user
  // can change again before the answer, such as whether a post is pinned, there is `createChangeable`.

  readonly creatingChannel = createServerStore(false);
  readonly creatingDMorGMTeammates = createServerStore<readonly string[]>([]);

  private readonly archivingChannels = marks();
  addArchivingChannel = this.archivingChannels.add;
  removeArchivingChannel = this.archivingChannels.remove;
  isArchivingChannel = this.archivingChannels.has;

  private readonly convertingChannels = marks();
  addConvertingChannel = this.convertingChannels.add;
  removeConvertingChannel = this.convertingChannels.remove;
  isConvertingChannel = this.convertingChannels.has;

  private readonly addingTeam = marks();
  startAddingToTeam = this.addingTeam.add;
  finishAddingToTeam = this.addingTeam.remove;
  isAddingToTeam = this.addingTeam.has;

  private readonly enablingCRT = createServerStore(false);
  setEnablingCRT = (serverUrl: string, value: boolean) => this.enablingCRT.of(serverUrl).set(value);
  isEnablingCRT = (serverUrl: string) => this.enablingCRT.of(serverUrl).get();

  // For a while after the user has unsaved a post, events that call it saved are outdated and get ignored.

  private readonly recentlyUnsavedIds = createServerStore<ReadonlySet<string>>(new Set());
  private readonly recentlyUnsaved = perServer(
    (serverUrl) => new ExpiringMap<true>(RECENTLY_UNSAVED_LIFETIME, this.recentlyUnsavedIds.of(serverUrl).set),
    (ids) => ids.clear(),
  );

  addRecentlyUnsavedSavedPost = (serverUrl: string, postId: string) =>
    this.recentlyUnsaved.get(serverUrl).set(postId, true);
  clearRecentlyUnsavedSavedPost = (serverUrl: string, postId: string) =>
    this.recentlyUnsaved.get(serverUrl).delete(postId);
  isRecentlyUnsavedSavedPost = (serverUrl: string, postId: string) =>
    this.recentlyUnsavedIds.of(serverUrl).get().has(postId);
  observeRecentlyUnsavedSavedPosts = (serverUrl: string) => this.recentlyUnsavedIds.of(serverUrl).observe();
  observeRecentlyUnsavedSavedPost = (serverUrl: string, postId: string) =>
    select(this.observeRecentlyUnsavedSavedPosts(serverUrl), (ids) => ids.has(postId));

  // What the screens are doing.

  readonly noticeShown = new Set<string>();

  private readonly theme = createStore(getDefaultThemeByAppearance());
  getTheme = this.theme.get;
  setTheme = this.theme.set;
  observeTheme = this.theme.observe;

  /** The notification that launched the app. */
  private readonly processingNotification = createStore('');
  getProcessingNotification = this.processingNotification.get;
  setProcessingNotification = this.processingNotification.set;

  /** Whether a notification was tapped since the open messages were last brought up to date. Nothing depends on it. */
  private readonly notificationTapped = createStore(false);
  wasNotificationTapped = this.notificationTapped.get;
  setNotificationTapped = this.notificationTapped.set;

  private readonly runningTranslations = marks();
  addRunningTranslation = this.runningTranslations.add;
  removeRunningTranslation = this.runningTranslations.remove;
  totalRunningTranslations = this.runningTranslations.count;

  private readonly loadingMessagesForChannel = marks();
  isLoadingMessagesForChannel = this.loadingMessagesForChannel.has;

  addLoadingMessagesForChannel = (serverUrl: string, channelId: string) => {
    this.loadingMessagesForChannel.add(serverUrl, channelId);
    events.emit(Events.LOADING_CHANNEL_POSTS, {serverUrl, channelId, value: true});
  };

  stopLoadingMessagesForChannel = (serverUrl: string, channelId: string) => {
    this.loadingMessagesForChannel.remove(serverUrl, channelId);
    events.emit(Events.LOADING_CHANNEL_POSTS, {serverUrl, channelId, value: false});
  };

  // Small answers of servers.

  private readonly rejectedFiles = perServer(() => new Map<string, string>());
  isFileRejected = (serverUrl: string, fileId: string) => this.rejectedFiles.get(serverUrl).has(fileId);
  getRejectionReason = (serverUrl: string, fileId: string) => this.rejectedFiles.get(serverUrl).get(fileId);

  addRejectedFile = (serverUrl: string, fileId: string, reason = '') => {
    this.rejectedFiles.get(serverUrl).set(fileId, reason);
    events.emit(Events.FILE_REJECTED, {serverUrl, fileId});
  };

  private readonly pushProxyVerification = serverValues<string>();
  getPushProxyVerificationState = this.pushProxyVerification.get;
  setPushProxyVerificationState = this.pushProxyVerification.set;

  private readonly canJoinOtherTeams = createServerStore(false);
  observeCanJoinOtherTeams = (serverUrl: string) => this.canJoinOtherTeams.of(serverUrl).observe();
  setCanJoinOtherTeams = (serverUrl: string, value: boolean) => this.canJoinOtherTeams.of(serverUrl).set(value);

  private readonly managedCategoryPropertyIds = serverValues<ManagedCategoryPropertyIds>();
  getManagedCategoryPropertyIds = this.managedCategoryPropertyIds.get;
  setManagedCategoryPropertyIds = this.managedCategoryPropertyIds.set;
  clearManagedCategoryPropertyIds = this.managedCategoryPropertyIds.clear;

  private readonly classificationBannerFetchedAt = serverValues<number>();
  private readonly classificationFieldSyncAttempted = marks();
  getClassificationFieldSyncAttempted = this.classificationFieldSyncAttempted.has;
  setClassificationFieldSyncAttempted = this.classificationFieldSyncAttempted.add;
  setClassificationBannerFetched = (serverUrl: string) => this.classificationBannerFetchedAt.set(serverUrl, Date.now());

  shouldFetchClassificationBanner = (serverUrl: string) => {
    const fetchedAt = this.classificationBannerFetchedAt.get(serverUrl);
    return fetchedAt === undefined || Date.now() - fetchedAt >= CLASSIFICATION_BANNER_CACHE_TTL;
  };
}

export const EphemeralStore = new EphemeralStoreSingleton();

/** Marks things of a server by their ids. A mark is set or not: it does not count how often it was set. */
function marks() {
  const servers = perServer(() => new Set<string>());
  return {
    add: (serverUrl: string, id: string) => {
      servers.get(serverUrl).add(id);
    },
    remove: (serverUrl: string, id: string) => {
      servers.get(serverUrl).delete(id);
    },
    has: (serverUrl: string, id: string) => servers.get(serverUrl).has(id),
    count: (serverUrl: string) => servers.get(serverUrl).size,
  };
}

function serverValues<T>() {
  const servers = createServerStore<T | undefined>(undefined);
  return {
    get: (serverUrl: string) => servers.of(serverUrl).get(),
    set: (serverUrl: string, value: T) => servers.of(serverUrl).set(value),
    clear: (serverUrl: string) => servers.removeServer(serverUrl),
  };
}
