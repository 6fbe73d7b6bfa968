import type {PrimitiveType} from 'react-intl';

import {SECOND} from '@/constants/durations';
import {MESSAGE_TYPE, SNACK_BAR_TYPE, type SnackBarMessageType, type SnackBarType} from '@/constants/snack_bar';
import {preciseNow} from '@/platform/time';
import {isFailure} from '@/utils/errors';
import {createStore} from '@/utils/store';

export type SnackBarRequest = {
  barType: SnackBarType;
  messageValues?: Record<string, PrimitiveType>;
  /** Replaces the kind's own message. */
  customMessage?: string;
  /** The error of a failed request. Its reason replaces the kind's own message. */
  error?: unknown;
  /** Only used for a kind that has no look of its own. */
  type?: SnackBarMessageType;
  /** Runs when the bar's button is pressed, which also hides the bar. */
  onAction?: () => unknown;
  /** Replaces "Undo". */
  actionText?: string;
};

const LONGEST_WAIT_MS = 3 * SECOND;

/** The bar on screen. There is no queue: a new one replaces it. */
export const SnackBarStore = createStore<SnackBarRequest | undefined>(undefined);

/**
 * The open composers, the newest last: one thread can lie on another. `top` tells how far above the lower edge one
 * reaches, for the notices to stand above it.
 */
export const openComposers = new Set<{location: string; top: () => number}>();

let requestedAt = 0;

export function showSnackBar(request: SnackBarRequest): void {
  requestedAt = preciseNow();
  SnackBarStore.set(request);
}

/** The request that has waited too long, if there is one: while no server is open, nothing shows it. */
export function findOldRequest(): SnackBarRequest | undefined {
  return preciseNow() - requestedAt > LONGEST_WAIT_MS ? SnackBarStore.get() : undefined;
}

export function dismissSnackBar(): void {
  SnackBarStore.set(undefined);
}

/** Shows an error if the action fails, for actions whose failure nothing else would show. Passes its result on. */
export async function tellingFailure<Action>(action: Action): Promise<Awaited<Action>> {
  const result = await action;
  if (isFailure(result)) {
    showSnackBar({barType: SNACK_BAR_TYPE.ACTION_FAILED, error: result.error});
  }
  return result;
}

export function showMuteChannelSnackbar(isMuted: boolean, onAction: () => unknown): void {
  showSnackBar({barType: isMuted ? SNACK_BAR_TYPE.MUTE_CHANNEL : SNACK_BAR_TYPE.UNMUTE_CHANNEL, onAction});
}

export function showFavoriteChannelSnackbar(isFavorite: boolean, onAction: () => unknown): void {
  showSnackBar({barType: isFavorite ? SNACK_BAR_TYPE.FAVORITE_CHANNEL : SNACK_BAR_TYPE.UNFAVORITE_CHANNEL, onAction});
}

export function showThreadFollowingSnackbar(isFollowing: boolean, onAction: () => unknown): void {
  showSnackBar({barType: isFollowing ? SNACK_BAR_TYPE.FOLLOW_THREAD : SNACK_BAR_TYPE.UNFOLLOW_THREAD, onAction});
}

export function showAddChannelMembersSnackbar(numMembers: number): void {
  showSnackBar({
    barType: SNACK_BAR_TYPE.ADD_CHANNEL_MEMBERS,
    messageValues: {numMembers},
  });
}

export function showRemoveChannelUserSnackbar(): void {
  showSnackBar({barType: SNACK_BAR_TYPE.REMOVE_CHANNEL_USER});
}

export function showScheduledPostCreationErrorSnackbar(customMessage: string): void {
  showSnackBar({barType: SNACK_BAR_TYPE.SCHEDULED_POST_CREATION_ERROR, customMessage, type: MESSAGE_TYPE.ERROR});
}

export function showBoRPostErrorSnackbar(customMessage?: string): void {
  showSnackBar({barType: SNACK_BAR_TYPE.BOR_POST_EXPIRED, customMessage});
}
