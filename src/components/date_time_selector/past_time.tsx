import {ALERT} from '@/constants/live_region';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

import {useNow} from '../dates/use_now';
import {FormattedText} from '../formatted_text';

export function useHasPassed(time: number | undefined): boolean {
  return useNow((now) => time !== undefined && time <= now, {by: 'second'});
}

/** Warns that the chosen time has passed. The caller must also refuse such a time. */
export function PastTime({time}: {time: number | undefined}) {
  const {errorTextColor} = useTheme();
  return useHasPassed(time) ? (
    <FormattedText
      id='date_time_selector.has_passed'
      defaultMessage='This time has passed. Choose a later one.'
      {...ALERT}
      style={[typography('Body', 75), {marginBottom: 8, textAlign: 'center', color: errorTextColor}]}
    />
  ) : null;
}
