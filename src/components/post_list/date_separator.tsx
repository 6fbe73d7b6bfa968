import {memo} from 'react';
import type {StyleProp, TextStyle, ViewStyle} from 'react-native';

import {FormattedDate} from '@/components/dates/formatted_date';
import {FormattedText} from '@/components/formatted_text';
import {LinedLabel} from '@/components/labels/lined_label';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {toDeviceCalendar} from '@/utils/post_rows';
import {isSameYear, isToday, isYesterday} from '@/utils/time';

import {ROW_PADDING} from './post/frame';
import {usePostConfig, useToday} from './post_config';

/** `date` is a time on the device's calendar, as `getDateForDateLine` gives it. */
type Props = {date: number; style?: StyleProp<ViewStyle>};

export const DateSeparator = memo(function DateSeparator({date, style}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <LinedLabel color={changeOpacity(theme.centerChannelColor, 0.1)} style={[styles.row, style]}>
      <RecentDate date={new Date(date)} style={styles.day} />
    </LinedLabel>
  );
});

function RecentDate({date, style}: {date: Date; style: TextStyle}) {
  const now = toDeviceCalendar(useToday(), usePostConfig().viewer.timezone);
  if (isToday(date, now)) {
    return <FormattedText id='date_separator.today' defaultMessage='Today' style={style} />;
  }
  if (isYesterday(date, now)) {
    return <FormattedText id='date_separator.yesterday' defaultMessage='Yesterday' style={style} />;
  }
  return (
    <FormattedDate
      value={date}
      format={isSameYear(date, now) ? {month: 'short', day: 'numeric'} : undefined}
      style={style}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {paddingVertical: 8, paddingHorizontal: ROW_PADDING},
  day: {...typography('Body', 75, 'SemiBold'), color: theme.centerChannelColor},
}));
