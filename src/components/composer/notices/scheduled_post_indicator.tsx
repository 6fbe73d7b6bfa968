import {defineMessages} from 'react-intl';
import {View} from 'react-native';

import {switchToGlobalDrafts} from '@/actions/local/team_screen';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {DRAFT_SCREEN_TAB_SCHEDULED_POSTS} from '@/constants/draft';
import {useServerUrl} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

const messages = defineMessages({
  channel: {
    id: 'scheduled_post.channel_indicator',
    defaultMessage: '{count, plural, one {# scheduled message in channel.} other {# scheduled messages in channel.}}',
  },
  thread: {
    id: 'scheduled_post.channel_indicator.thread',
    defaultMessage: '{count, plural, one {# scheduled message in thread.} other {# scheduled messages in thread.}}',
  },
  link: {id: 'scheduled_post.channel_indicator.link_to_scheduled_posts.text', defaultMessage: 'See all.'},
});

export function ScheduledPostIndicator({
  scheduledPostCount,
  isThread,
}: {
  scheduledPostCount: number;
  isThread?: boolean;
}) {
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const [seeAll] = useOneAtATime(() => switchToGlobalDrafts(serverUrl, undefined, DRAFT_SCREEN_TAB_SCHEDULED_POSTS));
  return (
    <View style={styles.row} testID='scheduled_post_indicator'>
      <VimbraIcon name='clock-send-outline' size={18} color={styles.count.color} style={styles.icon} />
      <FormattedText
        {...(isThread ? messages.thread : messages.channel)}
        values={{count: scheduledPostCount}}
        numberOfLines={1}
        style={styles.count}
      />
      <TouchFeedback onPress={() => seeAll()} hitSlop={8}>
        <FormattedText {...messages.link} style={styles.link} />
      </TouchFeedback>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 16,
    paddingVertical: 8,
    backgroundColor: theme.centerChannelBg,
  },
  icon: {marginRight: 4},
  count: {...typography('Body', 100), flexShrink: 1, color: dimmedColor(theme)},
  link: {...typography('Body', 100), color: theme.linkColor},
}));
