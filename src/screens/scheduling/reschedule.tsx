import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {updateScheduledPost} from '@/actions/remote/scheduled_post';
import {DateTimeSelector} from '@/components/date_time_selector';
import {PastTime, useHasPassed} from '@/components/date_time_selector/past_time';
import {useClock} from '@/components/dates/use_clock';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {Loading} from '@/components/states/loading';
import {Screens} from '@/constants/screens';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {useObservedAll} from '@/database/hooks';
import type {ScheduledPostModel} from '@/database/models/scheduled_post';
import {observeScheduledPostById} from '@/database/queries/scheduled_post';
import {useServer, useServerUrl} from '@/database/server_context';
import {useLeaveWhen} from '@/managers/navigation/back';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {showSnackBar} from '@/managers/snack_bar';
import {inZone} from '@/platform/time';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

const messages = defineMessages({
  save: {id: 'edit_post.save', defaultMessage: 'Save'},
  failed: {
    id: 'mobile.scheduled_post.update.error',
    defaultMessage: 'There was a problem editing this message. Please try again.',
  },
});

/** Moves a scheduled post to another time. */
export function RescheduledDraft({draftId}: PropsOf<typeof Screens.RESCHEDULE_DRAFT>) {
  const {database} = useServer();
  const stored = useObservedAll(() => ({post: observeScheduledPostById(database, draftId)}), [database, draftId]);
  const [isSaved, setIsSaved] = useState(false);
  useLeaveWhen(Screens.RESCHEDULE_DRAFT, isSaved || Boolean(stored && !stored.post));
  return stored?.post ? <TimeForm post={stored.post} onSaved={() => setIsSaved(true)} /> : null;
}

function TimeForm({post, onSaved}: {post: ScheduledPostModel; onSaved: () => void}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const serverUrl = useServerUrl();
  const {zone, sendOn} = useClock();
  const [time, setTime] = useState(post.scheduledAt);
  const hasPassed = useHasPassed(time);

  const [save, isSaving] = useOneAtATime(async () => {
    if ('error' in (await updateScheduledPost(serverUrl, post, time))) {
      const customMessage = intl.formatMessage(messages.failed);
      showSnackBar({barType: SNACK_BAR_TYPE.RESCHEDULED_POST, type: 'error', customMessage});
    } else {
      onSaved();
    }
  });

  useHeaderButton({
    text: intl.formatMessage(messages.save),
    onPress: save,
    disabled: time === post.scheduledAt || hasPassed || isSaving,
    testID: 'reschedule_draft.save.button',
  });

  return (
    <View style={styles.screen} testID='reschedule_draft.screen'>
      <Text style={styles.time}>{sendOn(time)}</Text>
      <DateTimeSelector
        timezone={zone}
        initialDate={inZone(time, zone)}
        showInitially='date'
        handleChange={({epochMs}) => setTime(epochMs)}
      />
      <PastTime time={time} />
      {isSaving && <Loading size='large' containerStyle={styles.cover} />}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: {flex: 1, gap: 8, paddingHorizontal: 20, paddingTop: 32, backgroundColor: theme.centerChannelBg},
  time: {...typography('Heading', 300), textAlign: 'center', color: theme.centerChannelColor},
  cover: {position: 'absolute', inset: 0, justifyContent: 'center', backgroundColor: theme.centerChannelBg},
}));
