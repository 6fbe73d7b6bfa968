import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {PaneHeader} from '@/components/header/pane_header';
import {RoundedHeaderContext} from '@/components/header/rounded_header_context';
import {PostConfigProvider} from '@/components/post_list/post_config';
import {OtherMentionsBadge} from '@/components/push_badge/other_mentions_badge';
import {Tabs} from '@/components/tabs';
import {SlidingPanes} from '@/components/tabs/sliding_panes';
import {useTabs} from '@/components/tabs/use_tabs';
import {DRAFT_SCREEN_TAB_DRAFTS, DRAFT_SCREEN_TAB_SCHEDULED_POSTS, type DraftScreenTab} from '@/constants/draft';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeUnsent} from '@/database/queries/unsent';
import {useServer} from '@/database/server_context';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {useTeamScreen} from '@/managers/navigation/use_team_screen';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useTeamSwitch} from '@/utils/hooks/use_switching';

import {GlobalDraftsList, GlobalScheduledPostList} from './panes';

const messages = defineMessages({
  title: {id: 'drafts', defaultMessage: 'Drafts'},
  drafts: {id: 'drafts_tab.title.drafts', defaultMessage: 'Drafts'},
  scheduled: {id: 'drafts_tab.title.scheduled', defaultMessage: 'Scheduled'},
});

type Props = PropsOf<typeof Screens.GLOBAL_DRAFTS> & {isTabletView?: boolean};

/** All that the user has written in the current team and that has not gone out. */
export function GlobalDraftsAndScheduledPosts({initialTab, isTabletView = false}: Props) {
  const intl = useIntl();
  const {centerChannelBg} = useTheme();
  const {left, right, bottom} = useSafeAreaInsets();
  const isSwitchingTeam = useTeamSwitch();
  useTeamScreen(Screens.GLOBAL_DRAFTS, isTabletView);
  return (
    <>
      <PaneHeader
        isTabletView={isTabletView}
        title={intl.formatMessage(messages.title)}
        leftComponent={<OtherMentionsBadge channelId={Screens.GLOBAL_DRAFTS} />}
      />
      <View
        style={{
          flex: 1,
          paddingLeft: left,
          paddingRight: right,
          paddingBottom: bottom,
          backgroundColor: centerChannelBg,
        }}
        testID='global_drafts.screen'
      >
        <RoundedHeaderContext />
        <PostConfigProvider>{!isSwitchingTeam && <TabbedContents initialTab={initialTab} />}</PostConfigProvider>
      </View>
    </>
  );
}

function TabbedContents({initialTab = DRAFT_SCREEN_TAB_DRAFTS}: Pick<Props, 'initialTab'>) {
  const theme = useTheme();
  const {database} = useServer();
  const unsent = useObserved(() => observeUnsent(database), [database]);
  const [tab, tabs] = useTabs<DraftScreenTab>(initialTab, [
    {id: DRAFT_SCREEN_TAB_DRAFTS, name: messages.drafts, count: unsent?.drafts.length},
    {id: DRAFT_SCREEN_TAB_SCHEDULED_POSTS, name: messages.scheduled, count: unsent?.scheduledPosts.length},
  ]);
  if (!unsent?.canSchedule) {
    return unsent && <GlobalDraftsList drafts={unsent.drafts} isInSight />;
  }
  const showsDrafts = tab === DRAFT_SCREEN_TAB_DRAFTS;
  return (
    <>
      <View style={getStyles(theme).tabs}>
        <Tabs {...tabs} />
      </View>
      <SlidingPanes
        selected={showsDrafts ? 0 : 1}
        left={<GlobalDraftsList drafts={unsent.drafts} isInSight={showsDrafts} />}
        right={<GlobalScheduledPostList posts={unsent.scheduledPosts} isInSight={!showsDrafts} />}
      />
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  tabs: {flexDirection: 'row', borderBottomWidth: 1, borderColor: changeOpacity(theme.centerChannelColor, 0.08)},
}));
