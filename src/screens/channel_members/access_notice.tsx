import {type ComponentProps, useEffect, useState} from 'react';
import {useIntl} from 'react-intl';

import {fetchChannelAccessControlAttributes} from '@/actions/remote/access_control';
import {SectionNotice} from '@/components/states/section_notice';
import {useServerUrl} from '@/database/server_context';
import {startDetached} from '@/utils/detached';
import {perServer} from '@/utils/per_server';

type Props = Omit<ComponentProps<typeof SectionNotice>, 'title'> & {channelId: string};

const FRESH_MS = 300_000;

const knownTags = perServer(() => new Map<string, {tags: string[]; askedAt: number}>());

/** Says that rules decide who may be in the channel, and names the attribute values that they ask for. */
export function AccessNotice({channelId, ...notice}: Props) {
  const title = useIntl().formatMessage({
    id: 'channel.abac_policy_enforced.title',
    defaultMessage: 'Channel access is restricted by user attributes',
  });
  return <SectionNotice {...notice} title={title} tags={useAccessControlAttributes(channelId)} squareCorners />;
}

function useAccessControlAttributes(channelId: string) {
  const serverUrl = useServerUrl();
  const [tags, setTags] = useState<string[]>([]);
  useEffect(
    () => startDetached(fetchTags(serverUrl, channelId).then(setTags), 'Fetching the access rules of a channel'),
    [serverUrl, channelId],
  );
  return tags;
}

async function fetchTags(serverUrl: string, channelId: string) {
  const byChannel = knownTags.get(serverUrl);
  const known = byChannel.get(channelId);
  const askedAt = Date.now();
  if (known && askedAt - known.askedAt < FRESH_MS) {
    return known.tags;
  }
  const result = await fetchChannelAccessControlAttributes(serverUrl, channelId);
  if ('error' in result) {
    return [];
  }
  const values = Object.values(result.attributes).filter(Array.isArray).flat();
  const tags = values.filter((value) => value !== null).map(String);
  byChannel.set(channelId, {tags, askedAt});
  return tags;
}
