import {useEffect, useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {useIsLoadingPosts} from '@/components/post_list/use_is_loading_posts';
import {Loading} from '@/components/states/loading';
import {General} from '@/constants/general';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import {device} from '@/platform/device';
import {isDefaultChannel, isDMorGM} from '@/utils/channel';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';

import {DirectChannel} from './direct_channel';
import {MessagesToCome} from './messages_to_come';
import {PublicOrPrivateChannel, TownSquare} from './team_channel';

const SLOW_LOADING_MS = 500;

type Props = {
  channelId: string;
  /** Whether no message is stored. Then it is not known yet whether this is the beginning of the channel. */
  isEmpty: boolean;
  /** False while the server may have messages before the stored ones, which events have brought. */
  isBeginning: boolean;
};

/** Stands at the very beginning of a channel's history. */
export function Intro({channelId, isEmpty, isBeginning}: Props) {
  const {database} = useServer();
  const channel = useObserved(() => observeChannel(database, channelId), [database, channelId]);
  const isLoading = useIsLoadingPosts(channelId);
  const isSlow = useLastsLong(isLoading);
  const [contentHeight, measureContent] = useMeasuredSize('height');
  // A spinner takes all of the content's room, or the messages beneath would move under the reader's eyes.
  const spinnerRoom = [styles.spinner, {height: contentHeight}];
  // The content is only hidden while posts load. If it were mounted anew, it would fetch its own data again.
  return (
    <View style={styles.intro}>
      {isSlow &&
        (isEmpty && device.hasMouse() ? (
          <MessagesToCome />
        ) : (
          <Loading size='small' themeColor='centerChannelColor' containerStyle={spinnerRoom} />
        ))}
      <View
        collapsable={false}
        onLayout={measureContent}
        style={[styles.content, (isSlow || !isBeginning || (isLoading && isEmpty)) && styles.hidden]}
      >
        {channel && <IntroOf key={channel.id} channel={channel} />}
      </View>
    </View>
  );
}

function IntroOf({channel}: {channel: ChannelModel}) {
  if (isDMorGM(channel)) {
    return <DirectChannel channel={channel} />;
  }
  const isTownSquare = channel.type === General.OPEN_CHANNEL && isDefaultChannel(channel);
  return isTownSquare ? <TownSquare channel={channel} /> : <PublicOrPrivateChannel channel={channel} />;
}

/** Whether the loading lasts so long that it needs a spinner. During a short one, a spinner would only flash up. */
function useLastsLong(isLoading: boolean): boolean {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    if (!isLoading) {
      return undefined;
    }
    const timer = setTimeout(() => setIsSlow(true), SLOW_LOADING_MS);
    return () => {
      clearTimeout(timer);
      setIsSlow(false);
    };
  }, [isLoading]);
  return isSlow;
}

const styles = StyleSheet.create({
  intro: {marginVertical: 12, paddingTop: 100, overflow: 'hidden'},
  content: {alignItems: 'center', paddingHorizontal: 20},
  spinner: {justifyContent: 'flex-end'},
  hidden: {display: 'none'},
});
