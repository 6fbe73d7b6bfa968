/*
 * Shows the day or moment held by a form field and lets the user choose another. The text in
 * `value` belongs to the caller. It is read into `time`, which feeds both the label and the
 * starting point of the selector, and a choice goes back through `onChange` as text. Reading,
 * limits, display and selector all use the same `zone`, so they agree on where a day begins.
 */
import {Text, View} from 'react-native';

import {DateTimeSelector} from '@/components/date_time_selector';
import {FormattedDate} from '@/components/dates/formatted_date';
import {FormattedTime} from '@/components/dates/formatted_time';
import {useClock} from '@/components/dates/use_clock';
import {FormattedText} from '@/components/formatted_text';
import {describedBy} from '@/components/forms/described_by';
import {Footer} from '@/components/forms/footer';
import {Label} from '@/components/forms/label';
import {AppFieldTypes} from '@/constants/app';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {AppField} from '@/types/app';
import {getDateValue, resolveRelativeDate} from '@/utils/relative_date';
import {getCurrentMomentForTimezone} from '@/utils/timezone';

import type {Frame} from './field';
import {minuteIntervalOf, zoneOf} from './values';

type Props = Frame & {field: AppField; value: string; onChange: (value: string) => void};

/**
 * `footer` gathers the props not named here. It goes whole to `describedBy` and `Footer`, and its
 * `disabled` also decides whether there is a selector.
 */
export function DateField({field, value, onChange, label, optional, onClear, testID, ...footer}: Props) {
  const styles = getStyles(useTheme());
  const clock = useClock();
  // The field can ask for a zone other than that of the user's clock. When the two differ, a line
  // below the label names the zone in use.
  const zone = zoneOf(field, clock.zone);
  // Decides between day and moment throughout: a day is shown without a time, and a choice is
  // passed on by `toDay` instead of `toIsoUtc`.
  const isDay = field.type === AppFieldTypes.DATE;
  // Without a readable value there is no `time`. The label then shows none and the selector starts
  // without an initial date.
  const time = getDateValue(value, zone, !isDay);
  // Limits may be given relative to today, so they are resolved in the zone of the field. A
  // missing limit stays undefined and sets no bound.
  const limit = (text?: string) => text && resolveRelativeDate(text, zone);

  // A disabled field keeps its label, value and footer and loses only the selector. Text that the
  // selector cannot read is handed to `onChange` as it stands, so the caller's value holds it in
  // place of the earlier date.
  return (
    <View role='group' aria-label={label} {...describedBy(footer)} testID={testID}>
      <Label label={label} optional={optional} onClear={onClear} testID={testID}>
        {time && (
          <Text style={styles.value} testID={`${testID}.value`}>
            <FormattedDate value={time.epochMs} timezone={zone} />
            {!isDay && (
              <>
                {' '}
                <FormattedText id='date_time_selector.at' defaultMessage='at' />{' '}
                <FormattedTime value={time.epochMs} timezone={zone} isMilitaryTime={clock.isMilitaryTime} />
              </>
            )}
          </Text>
        )}
      </Label>
      {zone !== clock.zone && (
        <FormattedText
          id='date_time_selector.times_in'
          defaultMessage='Times in {timezone}'
          values={{timezone: getCurrentMomentForTimezone(zone).abbreviation()}}
          style={styles.zone}
        />
      )}
      {!footer.disabled && (
        <DateTimeSelector
          timezone={zone}
          dateOnly={isDay}
          // The form sets its limits by `minDate`. Without that, past days are allowed.
          allowPastDates
          minDate={limit(field.min_date)}
          maxDate={limit(field.max_date)}
          minuteInterval={minuteIntervalOf(field)}
          allowManualTimeEntry={field.datetime_config?.allow_manual_time_entry}
          // The form is not sent with an unreadable text.
          handleUnreadable={onChange}
          initialDate={time}
          handleChange={(chosen) => onChange(isDay ? chosen.toDay() : chosen.toIsoUtc())}
          testID={testID}
        />
      )}
      <Footer {...footer} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  value: {...typography('Body', 100), color: theme.linkColor},
  zone: {...typography('Body', 75), color: dimmedColor(theme)},
}));
