import {useState} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {Button} from '@/components/button';
import {FormattedDate} from '@/components/dates/formatted_date';
import {useNow} from '@/components/dates/use_now';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {ErrorTextComponent} from '@/components/states/error_text';
import {DAY} from '@/constants/durations';
import {DatePicker} from '@/platform/date_picker';
import {inZone} from '@/platform/time';
import {changeOpacity, dimmedColor, getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {rangeOfDays} from './day_range';
import {SheetHeader} from './sheet_header';

type Props = {onSubmit: (first: Date, last: Date) => void; onCancel: () => void};

const DAYS_AT_FIRST = 7;
const DATE_FORMAT = {year: 'numeric', month: 'short', day: 'numeric'} as const;

/** Picks the first and the last of the days to sum up. */
export function DateRangePicker({onSubmit, onCancel}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const endOfToday = useNow((now) => inZone(now, '').endOfDay().epochMs);
  const [range, setRange] = useState(() => ({
    since: new Date(Date.now() - DAYS_AT_FIRST * DAY),
    until: new Date(),
  }));
  const [active, setActive] = useState<keyof typeof range>();
  const [isWrong, setIsWrong] = useState(false);
  const labels = {
    since: intl.formatMessage({id: 'agents.channel_summary.since', defaultMessage: 'Start'}),
    until: intl.formatMessage({id: 'agents.channel_summary.until', defaultMessage: 'End'}),
  };

  function submit() {
    // Compares whole days: the two dates also hold times of day, which can differ after a change of the clocks.
    const days = rangeOfDays(range.since, range.until);
    const isOrdered = days.since < days.until;
    setIsWrong(!isOrdered);
    if (isOrdered) {
      onSubmit(range.since, range.until);
    }
  }

  const field = (name: keyof typeof range) => ({
    label: labels[name],
    value: range[name],
    isActive: active === name,
    onPress: () => setActive(active === name ? undefined : name),
  });
  return (
    <>
      <SheetHeader
        title={intl.formatMessage({
          id: 'agents.channel_summary.date_picker.title',
          defaultMessage: 'Select date range',
        })}
        onBack={onCancel}
        testID='agents.channel_summary.date_picker.back'
      />
      <View style={{flexDirection: 'row', gap: 12}}>
        <DateInputField {...field('since')} testID='agents.channel_summary.date_from' />
        <DateInputField {...field('until')} testID='agents.channel_summary.date_to' />
      </View>
      {active && (
        <DatePicker
          key={active}
          value={range[active]}
          mode='date'
          display='calendar'
          is24Hour
          minuteInterval={1}
          minimumDate={active === 'until' ? range.since : undefined}
          maximumDate={active === 'until' ? new Date(endOfToday) : range.until}
          themeVariant={getKeyboardAppearanceFromTheme(theme)}
          textColor={theme.centerChannelColor}
          onChange={(_, date) => {
            setActive(undefined);
            if (date) {
              setRange({...range, [active]: date});
            }
          }}
          accessibilityLabel={labels[active]}
          testID='agents.channel_summary.calendar'
        />
      )}
      {isWrong && (
        <ErrorTextComponent
          error={intl.formatMessage({
            id: 'agents.channel_summary.range_error',
            defaultMessage: 'Select a valid date range',
          })}
        />
      )}
      <Button
        size='lg'
        text={intl.formatMessage({id: 'agents.channel_summary.date_picker.submit', defaultMessage: 'Summarize'})}
        onPress={submit}
        buttonContainerStyle={{marginTop: 24}}
        testID='agents.channel_summary.date_picker.submit'
      />
    </>
  );
}

type FieldProps = {label: string; value: Date; isActive: boolean; onPress: () => void; testID: string};

function DateInputField({label, value, isActive, onPress, testID}: FieldProps) {
  const styles = getStyles(useTheme());
  return (
    <PressArea onPress={onPress} style={usePressableOpacityStyle(styles.field)} testID={testID}>
      <Text style={styles.label}>{label}</Text>
      <View style={[styles.box, isActive && styles.active]}>
        <FormattedDate value={value} format={DATE_FORMAT} style={styles.date} />
      </View>
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  field: {flex: 1},
  label: {...typography('Body', 75, 'SemiBold'), marginBottom: 4, color: dimmedColor(theme)},
  box: {
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
  },
  active: {borderWidth: 2, paddingHorizontal: 11, borderColor: theme.buttonBg},
  date: {...typography('Body', 200), color: theme.centerChannelColor},
}));
