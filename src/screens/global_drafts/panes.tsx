import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {DraftIllustration, ScheduledIllustration} from '@/components/illustrations/drafts';
import {EmptyView} from '@/components/states/empty_view';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Tutorial} from '@/constants/tutorial';
import type {DraftModel} from '@/database/models/draft';
import type {ScheduledPostModel} from '@/database/models/scheduled_post';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {UnsentList} from './list';

const messages = defineMessages({
  draftHint: {id: 'draft.tooltip.description', defaultMessage: 'Long-press on an item to see draft actions'},
  noDraftsTitle: {id: 'drafts.empty.title', defaultMessage: 'No drafts at the moment'},
  noDrafts: {id: 'drafts.empty.subtitle', defaultMessage: 'Any message you have started will show here.'},
  scheduledHint: {
    id: 'scheduled_post.tooltip.description',
    defaultMessage: 'Long-press on an item to see scheduled post actions',
  },
  noScheduledTitle: {id: 'scheduled_post.empty.title', defaultMessage: 'No scheduled drafts at the moment'},
  noScheduled: {
    id: 'scheduled_post.empty.subtitle',
    defaultMessage:
      'Schedule drafts to send messages at a later time. Any scheduled drafts will show up here and can be modified after being scheduled.',
  },
  failures: {id: 'scheduled_post.list.error', defaultMessage: 'Error in scheduled posts'},
});

export function GlobalDraftsList({drafts, isInSight}: {drafts: DraftModel[]; isInSight: boolean}) {
  const intl = useIntl();
  return (
    <UnsentList
      posts={drafts}
      hint={{key: Tutorial.DRAFTS, message: messages.draftHint}}
      isInSight={isInSight}
      empty={
        <EmptyView
          drawing={<DraftIllustration />}
          title={intl.formatMessage(messages.noDraftsTitle)}
          text={intl.formatMessage(messages.noDrafts)}
        />
      }
      testID='global_drafts_list'
    />
  );
}

/** Lists the posts that failed first, under a warning. */
export function GlobalScheduledPostList({posts, isInSight}: {posts: ScheduledPostModel[]; isInSight: boolean}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const failed = posts.filter(({errorCode}) => errorCode);
  return (
    <>
      {failed.length > 0 && (
        <View style={styles.warning}>
          <VimbraIcon name='alert-outline' size={24} color={theme.errorTextColor} />
          <FormattedText {...messages.failures} style={styles.warningText} />
        </View>
      )}
      <UnsentList
        posts={[...failed, ...posts.filter(({errorCode}) => !errorCode)]}
        hint={{key: Tutorial.SCHEDULED_POSTS_LIST, message: messages.scheduledHint}}
        isInSight={isInSight}
        empty={
          <EmptyView
            drawing={<ScheduledIllustration />}
            title={intl.formatMessage(messages.noScheduledTitle)}
            text={intl.formatMessage(messages.noScheduled)}
          />
        }
        testID='global_scheduled_post_list'
      />
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  warning: {
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 20,
    backgroundColor: changeOpacity(theme.errorTextColor, 0.08),
  },
  warningText: {...typography('Body', 100, 'SemiBold'), color: theme.centerChannelColor},
}));
