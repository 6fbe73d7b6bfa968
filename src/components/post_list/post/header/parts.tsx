import {FormattedTime} from '@/components/dates/formatted_time';
import {FormattedText} from '@/components/formatted_text';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {usePostConfig} from '../../post_config';

export function PostTime({createAt}: {createAt: number}) {
  const {note} = getHeaderStyles(useTheme());
  const {isMilitaryTime, viewer} = usePostConfig();
  return (
    <FormattedTime
      value={createAt}
      isMilitaryTime={isMilitaryTime}
      timezone={viewer.timezone}
      style={note}
      testID='post_header.date_time'
    />
  );
}

export function OnlyVisibleToYou() {
  const {note} = getHeaderStyles(useTheme());
  return (
    <FormattedText
      id='post_header.visible_message'
      defaultMessage='(Only visible to you)'
      style={note}
      testID='post_header.visible_message'
    />
  );
}

export const getHeaderStyles = makeStyleSheetFromTheme((theme) => ({
  line: {minHeight: 24, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6},
  name: {...typography('Body', 200, 'SemiBold'), flexShrink: 1, color: theme.centerChannelColor},
  note: {...typography('Body', 75), marginTop: 3, color: dimmedColor(theme)},
}));
