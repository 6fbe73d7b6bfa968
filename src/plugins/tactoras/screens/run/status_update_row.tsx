import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {Button} from '@/components/button';
import {FriendlyDate} from '@/components/dates/friendly_date';
import {useNow} from '@/components/dates/use_now';
import {FormattedText} from '@/components/formatted_text';
import {VimbraIcon} from '@/components/vimbra_icon';
import {aroundText} from '@/constants/view';
import type {TactoraRunModel} from '@/database/models/tactora_run';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {goToPostUpdate} from '../../navigation';
import {getRunScheduledTimestamp, isRunFinished, isStatusUpdateOverdue} from '../../status';

const messages = defineMessages({
  finished: {id: 'tactoras.tactora_run.status_update_finished', defaultMessage: 'Finished at {time}'},
  overdue: {id: 'tactoras.tactora_run.status_update_overdue', defaultMessage: 'Update overdue {time}'},
  due: {id: 'tactoras.tactora_run.status_update_due', defaultMessage: 'Update due {time}'},
  post: {id: 'tactoras.tactora_run.status_update', defaultMessage: 'Post update'},
});

/** Shows when the next status update is due, with a button to write it. */
export function StatusUpdateRow({run, isParticipant}: {run: TactoraRunModel; isParticipant: boolean}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const open = () => goToPostUpdate(run.id);
  const isFinished = isRunFinished(run);
  const time = getRunScheduledTimestamp(run);
  const isOverdue = useNow((now) => isStatusUpdateOverdue(run, now));
  const message = isFinished ? messages.finished : isOverdue ? messages.overdue : messages.due;
  const color = isOverdue ? theme.dndIndicator : dimmedColor(theme);
  return (
    <View style={styles.row}>
      <VimbraIcon name={isFinished ? 'flag-checkered' : 'clock-outline'} size={24} color={color} />
      <FormattedText
        {...message}
        values={{time: <FriendlyDate key='time' value={time} style={styles.time} />}}
        style={[styles.text, {color}]}
      />
      <Button
        text={intl.formatMessage(messages.post)}
        disabled={isFinished || !isParticipant}
        isDestructive={isOverdue}
        onPress={open}
        testID='tactora_run.post_update.button'
      />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 12,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  text: {...typography('Body', 100), flex: 1, minWidth: aroundText(120)},
  time: typography('Body', 100, 'SemiBold'),
}));
