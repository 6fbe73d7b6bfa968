import {useEffect} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, Text} from 'react-native';
import {map, switchMap} from 'rxjs';

import {fetchChannelClassificationValue} from '@/actions/remote/classification';
import {openExpandedBanner} from '@/components/expanded_banner';
import {RemoveMarkdown} from '@/components/markdown/remove_markdown';
import {PressArea} from '@/components/press/press_area';
import {CHANNEL_BANNER_HEIGHT} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {observeChannelClassificationBanner} from '@/database/queries/classification';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {getContrastingSimpleColor} from '@/utils/contrast';
import {startDetached} from '@/utils/detached';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';
import {select} from '@/utils/select';

type Props = {
  channelId: string;
  /** The banner is at the top of the content, whose round corners it takes. */
  isTopItem: boolean;
  /** Leaves the banner where it is, instead of moving it down below the channel's header. */
  skipHeaderOffset?: boolean;
};

/** One coloured line with the channel's classification, or else with what its administrators have put there. */
export function ChannelBanner({channelId, isTopItem, skipHeaderOffset}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const {serverUrl, database} = useServer();
  const top = useDefaultHeaderHeight();
  const banner = useObserved(() => observeShownBanner(database, channelId), [database, channelId]);
  const {enabled, text = '', background_color: backgroundColor} = banner ?? {};

  useEffect(() => {
    startDetached(fetchChannelClassificationValue(serverUrl, channelId), "Fetching a channel's classification");
  }, [serverUrl, channelId]);

  const expand = () => {
    const headingText = intl.formatMessage({id: 'channel.banner.bottom_sheet.title', defaultMessage: 'Channel Banner'});
    openExpandedBanner({bannerText: text, headingText, allowDismissal: false});
  };

  if (!enabled || !text || !backgroundColor) {
    return null;
  }
  const textStyle = [styles.text, {color: getContrastingSimpleColor(backgroundColor) || theme.centerChannelColor}];
  return (
    <PressArea
      onPress={() => expand()}
      style={[styles.strip, {backgroundColor}, isTopItem && styles.rounded, !skipHeaderOffset && {top}]}
      testID='channel.banner'
    >
      <Text numberOfLines={1} style={textStyle}>
        <RemoveMarkdown value={text} baseStyle={textStyle} enableEmoji />
      </Text>
    </PressArea>
  );
}

function observeShownBanner(database: Database, channelId: string) {
  return select(observeChannel(database, channelId), (channel) => channel?.bannerInfo).pipe(
    // An empty text must not hide a classification: the level's name stands in for it.
    switchMap((own) =>
      observeChannelClassificationBanner(database, channelId, own?.text || undefined).pipe(
        map(({classificationBanner}) => classificationBanner ?? own),
      ),
    ),
  );
}

const styles = StyleSheet.create({
  strip: {height: CHANNEL_BANNER_HEIGHT, zIndex: 1, justifyContent: 'center', paddingHorizontal: 16},
  rounded: {borderTopLeftRadius: 12, borderTopRightRadius: 12},
  text: {...typography('Body', 75, 'SemiBold'), textAlign: 'center'},
});
