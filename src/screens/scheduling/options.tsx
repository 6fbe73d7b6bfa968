import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {FittedSheet} from '@/components/bottom_sheet/fitted_sheet';
import {Button} from '@/components/button';
import {DateTimeSelector} from '@/components/date_time_selector';
import {PastTime, useHasPassed} from '@/components/date_time_selector/past_time';
import {useClock} from '@/components/dates/use_clock';
import {useNow} from '@/components/dates/use_now';
import {FormattedText} from '@/components/formatted_text';
import {MenuDivider} from '@/components/menu/menu_divider';
import {OptionItem} from '@/components/option_item';
import {ALERT} from '@/constants/live_region';
import {Screens} from '@/constants/screens';
import {useClose} from '@/managers/navigation/back';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import {inZone, type ZonedTime} from '@/platform/time';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {type QuickTime, quickTimesOf} from './quick_times';

const CUSTOM = 'scheduledPostOptionCustom';

/** A quick time has no `time` of its own: it follows from the present day. */
type Choice = {option: string; time?: ZonedTime};

const messages = defineMessages({
  title: {id: 'scheduled_post.picker.title', defaultMessage: 'Schedule draft'},
  custom: {id: 'scheduled_post.picker.custom', defaultMessage: 'Custom Time'},
  noTime: {id: 'scheduled_post_no_select_time', defaultMessage: 'Please select the time'},
  schedule: {id: 'scheduled_post_options.confirm_button.text', defaultMessage: 'Schedule Draft'},
  scheduling: {id: 'scheduled_post_options.confirm_button.processing.text', defaultMessage: 'Scheduling'},
});

/** Asks when the composer's message is to go out. The composer schedules it, and tells of a failure. */
export function ScheduledPostOptions() {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const send = useCallbackScreen(Screens.SCHEDULED_POST_OPTIONS);
  const {zone} = useClock();
  const today = useNow((now) => inZone(now, zone).startOfDay().epochMs);
  const quickTimes = quickTimesOf(inZone(today, zone));
  const [choice, setChoice] = useState<Choice>();
  // After midnight "Tomorrow" is another day, here as in the list.
  const time = choice?.time ?? quickTimes.find(({option}) => option === choice?.option)?.time;
  const hasPassed = useHasPassed(time?.epochMs);
  const [hasTried, setHasTried] = useState(false);

  const close = useClose();
  const [schedule, isScheduling] = useOneAtATime(async () => {
    setHasTried(true);
    if (time && !hasPassed) {
      await send?.({scheduled_at: time.epochMs});
      await close();
    }
  });

  return (
    <FittedSheet screen={Screens.SCHEDULED_POST_OPTIONS} testID='scheduled_post_options'>
      <FormattedText {...messages.title} role='heading' style={styles.title} />
      <ScheduledPostCoreOptions quickTimes={quickTimes} selected={choice?.option} time={time} onSelect={setChoice} />
      <PastTime time={time?.epochMs} />
      {hasTried && !time && <FormattedText {...messages.noTime} {...ALERT} style={styles.error} />}
      <MenuDivider marginBottom={16} />
      <Button
        size='lg'
        text={intl.formatMessage(isScheduling ? messages.scheduling : messages.schedule)}
        onPress={schedule}
        disabled={isScheduling}
        showLoader={isScheduling}
        testID='scheduled_post_create_button'
      />
    </FittedSheet>
  );
}

type OptionsProps = {
  quickTimes: QuickTime[];
  selected?: string;
  time?: ZonedTime;
  onSelect: (choice: Choice) => void;
};

function ScheduledPostCoreOptions({quickTimes, selected, time, onSelect}: OptionsProps) {
  const intl = useIntl();
  const {zone, isMilitaryTime, sendOn} = useClock();
  const isCustom = selected === CUSTOM;
  return (
    <>
      {quickTimes.map(({option, label, time: morning}) => (
        <OptionItem
          key={option}
          type='select'
          label={intl.formatMessage(label, {'9amTime': morning.clock(isMilitaryTime, intl.locale)})}
          selected={option === selected}
          action={() => onSelect({option})}
          testID={option}
        />
      ))}
      <MenuDivider />
      <OptionItem
        type='select'
        label={intl.formatMessage(messages.custom)}
        description={isCustom && time ? sendOn(time.epochMs) : undefined}
        selected={isCustom}
        action={() => onSelect({option: CUSTOM, time})}
        testID={CUSTOM}
      />
      {isCustom && (
        <DateTimeSelector
          timezone={zone}
          initialDate={time}
          showInitially='date'
          handleChange={(chosen) => onSelect({option: CUSTOM, time: chosen})}
        />
      )}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  title: {...typography('Heading', 600), marginBottom: 12, color: theme.centerChannelColor},
  error: {...typography('Body', 75), color: theme.errorTextColor},
}));
