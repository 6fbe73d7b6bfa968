import {useState} from 'react';
import {useIntl} from 'react-intl';
import {TextInput, View} from 'react-native';

import {ALERT} from '@/constants/live_region';
import type {ZonedTime} from '@/platform/time';
import {changeOpacity, dimmedColor, getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {parseTimeString} from '@/utils/time';

import {FormattedText} from '../formatted_text';

type Props = {
  value: ZonedTime;
  onChange: (time: ZonedTime) => void;
  onUnreadable?: (typed: string) => void;
  isMilitaryTime: boolean;
  label: string;
  testID: string;
};

/** A field for the time of day. What is typed counts at the return key, and when the field is left. */
export function TypedTime({value, onChange, onUnreadable, isMilitaryTime, label, testID}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  // Other languages name the halves of the day in words that cannot all be read back.
  const hasHalves = useIntl().locale.startsWith('en') && !isMilitaryTime;
  const [text, setText] = useState(() => value.format(hasHalves ? 'h:mm A' : 'HH:mm', 'en'));
  const [refused, setRefused] = useState<{text: string; day: ZonedTime}>();
  const example = hasHalves ? '2:30 PM' : '14:30';

  function accept() {
    const typed = parseTimeString(text);
    // After an unreadable text the caller has no time any more, so the day is kept here.
    const day = refused?.day ?? value;
    if (typed) {
      setRefused(undefined);
      onChange(day.atHour(typed.hours).plusMinutes(typed.minutes));
    } else {
      setRefused({text, day});
      onUnreadable?.(text);
    }
  }

  return (
    <View style={styles.field}>
      <TextInput
        value={text}
        onChangeText={setText}
        onSubmitEditing={accept}
        onBlur={accept}
        placeholder={example}
        placeholderTextColor={dimmedColor(theme)}
        keyboardAppearance={getKeyboardAppearanceFromTheme(theme)}
        returnKeyType='done'
        autoCapitalize='none'
        autoCorrect={false}
        aria-label={label}
        style={styles.input}
        testID={testID}
      />
      {refused?.text === text ? (
        <FormattedText
          id='date_time_selector.not_a_time'
          defaultMessage='This is not understood as a time. Write it like {example}.'
          values={{example}}
          {...ALERT}
          style={styles.error}
        />
      ) : (
        <FormattedText
          id='date_time_selector.manual_time_hint'
          defaultMessage='Enter time (e.g. {example})'
          values={{example}}
          style={styles.hint}
        />
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  field: {gap: 4, marginTop: 12, marginHorizontal: 15},
  input: {
    ...typography('Body', 200),
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
    color: theme.centerChannelColor,
  },
  hint: {...typography('Body', 75), color: dimmedColor(theme)},
  error: {...typography('Body', 75), color: theme.errorTextColor},
}));
