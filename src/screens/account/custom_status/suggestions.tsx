import {Fragment} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {ClearButton} from '@/components/button/clear_button';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {CustomStatusDurationEnum} from '@/constants/custom_status';
import {useTheme} from '@/theme/provider';
import type {UserCustomStatus} from '@/types/user';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {durationLabel} from './messages';
import {StatusIcon} from './status_icon';
import {getPageStyles} from './styles';

const {THIRTY_MINUTES, ONE_HOUR, TODAY, THIS_WEEK, DATE_AND_TIME} = CustomStatusDurationEnum;

const messages = defineMessages({
  recent: {id: 'custom_status.suggestions.recent_title', defaultMessage: 'Recent'},
  suggestions: {id: 'custom_status.suggestions.title', defaultMessage: 'Suggestions'},
  meeting: {id: 'custom_status.suggestions.in_a_meeting', defaultMessage: 'In a meeting'},
  lunch: {id: 'custom_status.suggestions.out_for_lunch', defaultMessage: 'Out for lunch'},
  sick: {id: 'custom_status.suggestions.out_sick', defaultMessage: 'Out sick'},
  home: {id: 'custom_status.suggestions.working_from_home', defaultMessage: 'Working from home'},
  vacation: {id: 'custom_status.suggestions.on_a_vacation', defaultMessage: 'On a vacation'},
});

const SUGGESTIONS = [
  {emoji: 'calendar', message: messages.meeting, duration: ONE_HOUR},
  {emoji: 'hamburger', message: messages.lunch, duration: THIRTY_MINUTES},
  {emoji: 'sneezing_face', message: messages.sick, duration: TODAY},
  {emoji: 'house', message: messages.home, duration: TODAY},
  {emoji: 'palm_tree', message: messages.vacation, duration: THIS_WEEK},
];

type RowProps = {
  isExpirySupported: boolean;
  onChoose: (status: UserCustomStatus) => void;
  onRemove?: (status: UserCustomStatus) => void;
};

/** The recent statuses, and the fixed suggestions that are not among them. */
export function CustomStatusSuggestions({recents, onRemove, ...row}: RowProps & {recents: UserCustomStatus[]}) {
  const intl = useIntl();
  const suggestions = SUGGESTIONS.map(({message, ...status}) => ({
    ...status,
    text: intl.formatMessage(message),
  })).filter(({text}) => !recents.some((recent) => recent.text === text));
  return (
    <>
      <StatusList {...row} title={intl.formatMessage(messages.recent)} statuses={recents} onRemove={onRemove} />
      <StatusList {...row} title={intl.formatMessage(messages.suggestions)} statuses={suggestions} />
    </>
  );
}

function StatusList({title, statuses, ...row}: RowProps & {title: string; statuses: UserCustomStatus[]}) {
  const page = getPageStyles(useTheme());
  if (statuses.length === 0) {
    return null;
  }
  return (
    <View>
      <Text role='heading' aria-level={2} style={[page.note, styles.title]}>
        {title}
      </Text>
      <View style={page.block}>
        {statuses.map((status, index) => (
          <Fragment key={`${status.emoji}:${status.duration}:${status.text}`}>
            {index > 0 && <View style={page.dividerAfterEmoji} />}
            <CustomStatusSuggestion {...row} status={status} />
          </Fragment>
        ))}
      </View>
    </View>
  );
}

function CustomStatusSuggestion({
  status,
  isExpirySupported,
  onChoose,
  onRemove,
}: RowProps & {status: UserCustomStatus}) {
  const intl = useIntl();
  const page = getPageStyles(useTheme());
  const {emoji, text, duration} = status;
  const label = isExpirySupported && duration && duration !== DATE_AND_TIME && durationLabel(duration);
  const choose = usePreventDoubleTap(() => onChoose(status));
  return (
    <View style={[styles.line, onRemove && styles.removable]}>
      <TouchFeedback litOnHover onPress={choose} style={[page.row, page.fill]}>
        <StatusIcon emoji={emoji} />
        <View style={styles.texts}>
          {Boolean(text) && <Text style={page.text}>{text}</Text>}
          {label ? <Text style={page.note}>{intl.formatMessage(label)}</Text> : null}
        </View>
      </TouchFeedback>
      {onRemove && (
        <ClearButton
          iconName='close'
          size={18}
          handlePress={() => onRemove(status)}
          accessibilityLabel={intl.formatMessage(
            {id: 'generic.remove_item', defaultMessage: 'Remove {name}'},
            {name: text || emoji},
          )}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  title: {marginHorizontal: 16, marginBottom: 8, textTransform: 'uppercase'},
  line: {flexDirection: 'row', alignItems: 'center'},
  removable: {paddingRight: 8},
  texts: {flex: 1, paddingVertical: 10},
});
