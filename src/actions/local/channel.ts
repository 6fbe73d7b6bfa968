import type {MyChannelModel} from '@/database/models/my_channel';
import type {PrepareOption} from '@/database/operator/base';

import {changeMyChannel} from './my_channel_change';

/** Does nothing if the stored time is later: then the result has no `member`. */
export function updateLastPostAt(
  serverUrl: string,
  channelId: string,
  time: number,
  {prepareRecordsOnly}: PrepareOption,
) {
  return changeMyChannel('updateLastPostAt', serverUrl, channelId, {prepareRecordsOnly}, (member) => ({
    member: prepareLaterTime(member, 'lastPostAt', time),
  }));
}

/** Does nothing if the stored time is later: then the result has no `member`. */
export function updateMyChannelLastFetchedAt(
  serverUrl: string,
  channelId: string,
  time: number,
  {prepareRecordsOnly}: PrepareOption,
) {
  return changeMyChannel('updateMyChannelLastFetchedAt', serverUrl, channelId, {prepareRecordsOnly}, (member) => ({
    member: prepareLaterTime(member, 'lastFetchedAt', time),
  }));
}

/** Undefined when the stored time is the same or later. */
export function prepareLaterTime(
  member: MyChannelModel,
  column: 'lastPostAt' | 'lastFetchedAt',
  time: number,
): MyChannelModel | undefined {
  return time > member[column] ? member.prepareUpdate((row) => Object.assign(row, {[column]: time})) : undefined;
}
