import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {FittedSheet} from '@/components/bottom_sheet/fitted_sheet';
import {Button} from '@/components/button';
import {DateTimeSelector} from '@/components/date_time_selector';
import {hasPassed, PastTime} from '@/components/date_time_selector/past_time';
import {useClock} from '@/components/dates/use_clock';
import {FormattedText} from '@/components/formatted_text';
import {MenuDivider} from '@/components/menu/menu_divider';
import {OptionItem} from '@/components/option_item';
import {ALERT} from '@/constants/live_region';
import {Screens} from '@/constants/screens';
import {useClose} from '@/managers/navigation/back';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {ZonedTime} from '@/platform/time';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {getCurrentMomentForTimezone} from '@/utils/timezone';

import {quickTimesOf} from './quick_times';

const CUSTOM = 'scheduledPostOptionCustom';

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
  const theme = useTheme();
  const styles = getStyles(theme);
  const send = useCallbackScreen(Screens.SCHEDULED_POST_OPTIONS);
  const [time, setTime] = useState<ZonedTime>();
  const [hasTried, setHasTried] = useState(false);

  const close = useClose();
  const [schedule, isScheduling] = useOneAtATime(async () => {
    setHasTried(true);
    if (time && !hasPassed(time.epochMs)) {
      await send?.({scheduled_at: time.epochMs});
      await close();
    }
  });

  return (
    <FittedSheet screen={Screens.SCHEDULED_POST_OPTIONS} testID='scheduled_post_options'>
      <FormattedText {...messages.title} role='heading' style={styles.title} />
      <ScheduledPostCoreOptions time={time} onSelect={setTime} />
      <PastTime time={time?.epochMs} />
      {hasTried && !time && <FormattedText {...messages.noTime} {...ALERT} style={styles.error} />}
      <MenuDivider marginBottom={16} />
      <Button
        theme={theme}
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

function ScheduledPostCoreOptions({time, onSelect}: {time?: ZonedTime; onSelect: (time: ZonedTime) => void}) {
  const intl = useIntl();
  const {zone, isMilitaryTime, sendOn} = useClock();
  const [selected, setSelected] = useState<string>();
  const isCustom = selected === CUSTOM;
  return (
    <>
      {quickTimesOf(getCurrentMomentForTimezone(zone)).map(({option, label, time: morning}) => (
        <OptionItem
          key={option}
          type='select'
          label={intl.formatMessage(label, {'9amTime': morning.clock(isMilitaryTime, intl.locale)})}
          selected={option === selected}
          action={() => {
            setSelected(option);
            onSelect(morning);
          }}
          testID={option}
        />
      ))}
      <MenuDivider />
      <OptionItem
        type='select'
        label={intl.formatMessage(messages.custom)}
        description={isCustom && time ? sendOn(time.epochMs) : undefined}
        selected={isCustom}
        action={() => setSelected(CUSTOM)}
        testID={CUSTOM}
      />
      {isCustom && <DateTimeSelector timezone={zone} initialDate={time} showInitially='date' handleChange={onSelect} />}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  title: {...typography('Heading', 600), marginBottom: 12, color: theme.centerChannelColor},
  error: {...typography('Body', 75), color: theme.errorTextColor},
}));
