import {ALERT} from '@/constants/live_region';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

import {FormattedText} from '../formatted_text';

export function hasPassed(epochMs: number | undefined): boolean {
  return epochMs !== undefined && epochMs <= Date.now();
}

/** Warns that the chosen time has passed. The caller must also refuse such a time. */
export function PastTime({time}: {time: number | undefined}) {
  const {errorTextColor} = useTheme();
  return hasPassed(time) ? (
    <FormattedText
      id='date_time_selector.has_passed'
      defaultMessage='This time has passed. Choose a later one.'
      {...ALERT}
      style={[typography('Body', 75), {marginBottom: 8, textAlign: 'center', color: errorTextColor}]}
    />
  ) : null;
}
