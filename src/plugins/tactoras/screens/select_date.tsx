import {useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {Button} from '@/components/button';
import {DateTimeSelector} from '@/components/date_time_selector';
import {PastTime, useHasPassed} from '@/components/date_time_selector/past_time';
import {useClock} from '@/components/dates/use_clock';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {Screens} from '@/constants/screens';
import {useClose} from '@/managers/navigation/back';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {inZone} from '@/platform/time';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';

import {getDueDateString} from '../task/due_date';
import {FormPage} from './form_page';

/** Sets the date by which a task is due, or takes it away. */
export function SelectDate({selectedDate}: PropsOf<typeof Screens.TACTORAS_SELECT_DATE>) {
  const intl = useIntl();
  const theme = useTheme();
  const clock = useClock();
  const change = useCallbackScreen(Screens.TACTORAS_SELECT_DATE);
  const close = useClose();
  const [date, setDate] = useState(selectedDate || undefined);
  const isChanged = date !== (selectedDate || undefined);
  const newDate = isChanged ? date : undefined;
  const hasPassed = useHasPassed(newDate);

  useHeaderButton({
    text: intl.formatMessage({id: 'tactoras.edit_due_date.save.button', defaultMessage: 'Save'}),
    disabled: !isChanged || hasPassed,
    onPress() {
      change?.(date);
      startDetached(close(), 'Closing a form');
    },
    testID: 'tactoras.edit_due_date.save.button',
  });
  return (
    <FormPage testID='tactoras_select_date.screen'>
      <View style={styles.head}>
        <Text style={[styles.date, {color: theme.centerChannelColor}]} testID='tactoras.edit_due_date.date'>
          {getDueDateString(intl, date, clock)}
        </Text>
        <Button
          size='lg'
          emphasis='link'
          text={intl.formatMessage({id: 'tactoras.edit_due_date.clear.button', defaultMessage: 'Clear'})}
          onPress={() => setDate(undefined)}
          testID='tactoras.edit_due_date.clear.button'
        />
      </View>
      <DateTimeSelector
        timezone={clock.zone}
        initialDate={selectedDate ? inZone(selectedDate, clock.zone) : undefined}
        handleChange={({epochMs}) => setDate(epochMs)}
        testID='tactoras.edit_due_date.selector'
      />
      <PastTime time={newDate} />
    </FormPage>
  );
}

const styles = StyleSheet.create({
  head: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12},
  date: {...typography('Heading', 300), flexShrink: 1},
});
