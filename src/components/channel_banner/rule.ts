import {combineLatest, distinctUntilChanged, map, type Observable} from 'rxjs';

import {General} from '@/constants/general';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannel} from '@/database/queries/channel';
import {observeConfigBooleanValue} from '@/database/queries/config';
import type {Database} from '@/database/records/database';

export function observeChannelBannerIncluded(database: Database, channelId: string): Observable<boolean> {
  return combineLatest([
    observeChannel(database, channelId),
    observeConfigBooleanValue(database, 'FeatureFlagClassificationMarkings'),
  ]).pipe(
    map(([channel, hasMarkings]) => shouldShowChannelBanner(channel?.type, channel?.bannerInfo, hasMarkings)),
    distinctUntilChanged(),
  );
}

function shouldShowChannelBanner(
  channelType: string | undefined,
  bannerInfo: ChannelModel['bannerInfo'] | undefined,
  hasMarkings = false,
): boolean {
  const isTeamChannel = channelType === General.OPEN_CHANNEL || channelType === General.PRIVATE_CHANNEL;
  const isComplete = Boolean(bannerInfo?.enabled && bannerInfo.text && bannerInfo.background_color);
  return isTeamChannel && (isComplete || hasMarkings);
}
