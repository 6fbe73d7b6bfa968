import {memo, type Ref, useImperativeHandle, useRef} from 'react';
import {defineMessages, type IntlShape, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {useChannelQuickActions} from '@/components/channel_actions/quick_actions';
import {ChannelBanner} from '@/components/channel_banner/channel_banner';
import {ChannelHeaderBookmarks} from '@/components/channel_bookmarks/header_bookmarks';
import {CustomStatusEmoji} from '@/components/emoji/custom_status_emoji';
import type {HeaderRightButton} from '@/components/header/header';
import {NavHeader} from '@/components/header/nav_header';
import {RoundedHeaderContext} from '@/components/header/rounded_header_context';
import {OtherMentionsBadge} from '@/components/push_badge/other_mentions_badge';
import {useOutageWarning} from '@/components/use_outage';
import {useActiveCustomStatus} from '@/components/user/use_active_custom_status';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Events} from '@/constants/events';
import {General} from '@/constants/general';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeChannel, observeChannelInfo, observeIsChannelAutotranslated} from '@/database/queries/channel';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeDmUser} from '@/database/queries/direct_partner';
import {observeCurrentUserId} from '@/database/queries/system';
import {observeIsUserLanguageSupportedByAutotranslation} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {navigateBack, navigateToScreen} from '@/managers/navigation/navigate';
import {useIsTablet} from '@/platform/device';
import {events} from '@/platform/events';
import {useTactoraRunsButton} from '@/plugins/tactoras/channel';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {UserCustomStatus} from '@/types/user';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';
import {select} from '@/utils/select';
import {markAsOwnName} from '@/utils/user';

type Props = {
  channelId: string;
  isTabletView: boolean;
  shouldRenderBookmarks: boolean;
  shouldRenderChannelBanner: boolean;
};

const infoTitles = defineMessages({
  D: {id: 'screens.channel_info.dm', defaultMessage: 'Direct message info'},
  G: {id: 'screens.channel_info.gm', defaultMessage: 'Group message info'},
  other: {id: 'screens.channel_info', defaultMessage: 'Channel info'},
});

export const ChannelHeader = memo(function ChannelHeader({channelId, isTabletView, ...below}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const isTablet = useIsTablet();
  const top = useDefaultHeaderHeight();
  const warning = useOutageWarning();
  const facts = useHeaderFacts(channelId);
  const status = useActiveCustomStatus(facts?.dmUser);
  const type = facts?.channel?.type;
  const isDMorGM = type === General.DM_CHANNEL || type === General.GM_CHANNEL;
  const runsButton = useTactoraRunsButton(channelId);
  const quickActions = useRef<QuickActionsRef>(null);

  const openInfo = () => {
    const title = intl.formatMessage(infoTitles[isDMorGM ? type : 'other']);
    navigateToScreen(Screens.CHANNEL_INFO, {channelId, title});
  };

  const actionsButton: HeaderRightButton = {
    iconName: 'dots-vertical',
    onPress: () => quickActions.current?.open(),
    accessibilityLabel: intl.formatMessage({id: 'channel_header.quick_actions', defaultMessage: 'Channel actions'}),
    testID: 'channel_header.channel_quick_actions.button',
  };

  return (
    <>
      <QuickActions ref={quickActions} channelId={channelId} />
      <NavHeader
        {...(facts?.channel && {...titlesOf({...facts, status}, intl, styles), onTitlePress: openInfo})}
        warning={isTabletView ? undefined : warning}
        showBackButton={!isTabletView}
        onBackPress={goBack}
        leftComponent={<View style={styles.badge}>{!isTablet && <OtherMentionsBadge channelId={channelId} />}</View>}
        rightButtons={runsButton && !isDMorGM ? [runsButton, actionsButton] : [actionsButton]}
      />
      <View style={[styles.edge, {top}]}>
        <RoundedHeaderContext />
      </View>
      {below.shouldRenderBookmarks && <ChannelHeaderBookmarks channelId={channelId} />}
      {below.shouldRenderChannelBanner && (
        <ChannelBanner channelId={channelId} isTopItem={!below.shouldRenderBookmarks} />
      )}
    </>
  );
});

type QuickActionsRef = {open: () => void};

/** Observes what the sheet will show. In the header itself, each change of that would draw the whole header again. */
function QuickActions({ref, channelId}: {ref: Ref<QuickActionsRef>; channelId: string}) {
  const open = useChannelQuickActions(channelId);
  useImperativeHandle(ref, () => ({open}), [open]);
  return null;
}

function useHeaderFacts(channelId: string) {
  const {database} = useServer();
  return useObservedAll(
    () => ({
      channel: observeChannel(database, channelId),
      memberCount: select(observeChannelInfo(database, channelId), (info) => info?.memberCount),
      dmUser: observeDmUser(database, channelId),
      currentUserId: observeCurrentUserId(database),
      isCustomStatusEnabled: observeConfigBooleanValue(database, 'EnableCustomUserStatuses'),
      isAutotranslated: observeIsChannelAutotranslated(database, channelId),
      isLanguageSupported: observeIsUserLanguageSupportedByAutotranslation(database),
    }),
    [database, channelId],
  );
}

type Facts = NonNullable<ReturnType<typeof useHeaderFacts>> & {status?: UserCustomStatus};
type Styles = ReturnType<typeof getStyles>;

function titlesOf(facts: Facts, intl: IntlShape, styles: Styles) {
  const displayName = facts.channel?.displayName;
  const isOwnDirectMessage = facts.dmUser?.id === facts.currentUserId;
  return {
    title: isOwnDirectMessage ? markAsOwnName(intl, displayName) : displayName,
    titleCompanion: facts.isAutotranslated && facts.isLanguageSupported && (
      <VimbraIcon name='translate' size={16} style={[styles.muted, styles.translated]} />
    ),
    ...subtitleOf(facts, intl, styles),
  };
}

function subtitleOf({memberCount, dmUser, status, isCustomStatusEnabled}: Facts, intl: IntlShape, styles: Styles) {
  if (status?.text) {
    return {
      subtitleCompanion: (
        <View style={styles.status}>
          {isCustomStatusEnabled && <CustomStatusEmoji customStatus={status} emojiSize={13} />}
          <Text numberOfLines={1} style={[styles.muted, styles.statusText]} testID='channel_header.custom_status'>
            {status.text}
          </Text>
        </View>
      ),
    };
  }
  const count = dmUser ? 0 : memberCount;
  return {
    subtitle: count
      ? intl.formatMessage(
          {id: 'channel_header.member_count', defaultMessage: '{count, plural, one {# member} other {# members}}'},
          {count},
        )
      : intl.formatMessage({id: 'channel_header.info', defaultMessage: 'View info'}),
    subtitleCompanion: <VimbraIcon name='chevron-right' size={14} style={styles.muted} />,
  };
}

function goBack() {
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  return navigateBack();
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  badge: {minWidth: 20},
  edge: {position: 'absolute', width: '100%'},
  muted: {color: changeOpacity(theme.sidebarHeaderTextColor, 0.72)},
  translated: {marginLeft: 4},
  status: {flexDirection: 'row', flexShrink: 1, alignItems: 'center', gap: 4},
  statusText: {...typography('Body', 75), flexShrink: 1},
}));
