import {AppFieldTypes, DEFAULT_TIME_INTERVAL_MINUTES, SelectableAppFieldTypes} from '@/constants/app';
import {minutesEastOfUtc} from '@/platform/time';
import type {AppField, AppForm, AppFormValue} from '@/types/app';
import {getDateValue, parseDateInTimezone, resolveRelativeDate} from '@/utils/relative_date';
import {getRoundedTime} from '@/utils/time';
import {getCurrentMomentForTimezone} from '@/utils/timezone';
import {secureGetFromRecord} from '@/utils/type_tests';

import type {FormValues} from './step';

const {BOOL, DATE, DATETIME, TEXT} = AppFieldTypes;

/** Refreshing keeps written values. Choices may depend on the changed field, so they are replaced. */
const WRITTEN_TYPES: string[] = [DATE, DATETIME, TEXT];

export function initialValues({fields = []}: AppForm, userZone: string): FormValues {
  return Object.fromEntries(fields.map((field) => [field.name, initialValue(field, userZone)]));
}

/**
 * The values of a refreshed form. Fields in `changed` keep what the user has entered since the refresh began. So do
 * written fields for which the form brings no value.
 */
export function refreshedValues(
  {fields = []}: AppForm,
  userZone: string,
  before: FormValues,
  changed: ReadonlySet<string>,
): FormValues {
  const entries = fields.map((field) => {
    const {name = '', type = '', value} = field;
    const earlier = secureGetFromRecord(before, name);
    if (earlier !== undefined && changed.has(name)) {
      return [name, earlier];
    }
    const isKept = !value && WRITTEN_TYPES.includes(type);
    return [name, initialValue(isKept ? {...field, value: earlier} : field, userZone)];
  });
  return Object.fromEntries(entries);
}

/** The values of the chosen options, or the text itself. */
export function chosenValues(value: AppFormValue | undefined): string[] {
  return [value ?? []].flat().flatMap((choice) => (typeof choice === 'object' ? choice.value : String(choice)) || []);
}

export function isSwitchedOn(value: AppFormValue | undefined): boolean {
  return chosenValues(value).join('').toLowerCase() === 'true';
}

/** The time zone of the field: the one that it names, or else the user's. */
export function zoneOf({datetime_config}: AppField, userZone: string): string {
  const named = datetime_config?.location_timezone ?? '';
  return minutesEastOfUtc(named, Date.now()) === undefined ? userZone : named;
}

export function minuteIntervalOf({datetime_config, time_interval}: AppField): number {
  const interval = datetime_config?.time_interval ?? time_interval ?? 0;
  return interval >= 1 ? Math.floor(interval) : DEFAULT_TIME_INTERVAL_MINUTES;
}

function initialValue(field: AppField, userZone: string): AppFormValue {
  const {type = '', value, is_required} = field;
  if (type === BOOL) {
    return isSwitchedOn(value);
  }
  if (SelectableAppFieldTypes.includes(type)) {
    return value ?? '';
  }
  const given = chosenValues(value).join(',');
  // An unreadable time is dropped, because the picker would show another time than the one that is sent.
  const isTime = type === DATE || type === DATETIME;
  const text = isTime && !getDateValue(given, zoneOf(field, userZone)) ? '' : given;
  return type === DATETIME && is_required && !text ? nextStep(field, userZone) : text;
}

/** The soonest time that the field's picker offers. */
function nextStep(field: AppField, userZone: string): string {
  const zone = zoneOf(field, userZone);
  const soonest = getRoundedTime(getCurrentMomentForTimezone(zone), minuteIntervalOf(field)).cutToMinute();
  const limit = (text = '') => parseDateInTimezone(resolveRelativeDate(text, zone), zone);
  const [earliest, latest] = [limit(field.min_date), limit(field.max_date)];
  const time = earliest && soonest.isBefore(earliest) ? earliest : soonest;
  return (latest?.isBefore(time) ? latest : time).toIsoUtc();
}
