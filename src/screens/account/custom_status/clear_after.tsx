import {Fragment, type ReactNode, useState} from 'react';
import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {ScrollView, Text, View} from 'react-native';

import {DateTimeSelector} from '@/components/date_time_selector';
import {PastTime, useHasPassed} from '@/components/date_time_selector/past_time';
import {CustomStatusExpiry} from '@/components/dates/custom_status_expiry';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {CST, CustomStatusDurationEnum} from '@/constants/custom_status';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {type ScreenCallbacks, setCallback, useCallbackScreen} from '@/managers/navigation/callbacks';
import {navigateBack, navigateToScreen, navigateToScreenWithBaseRoute} from '@/managers/navigation/navigate';
import {getRouterPath} from '@/managers/navigation/paths';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {useTheme} from '@/theme/provider';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {getUserTimezone} from '@/utils/timezone';

import {statusMessages} from './messages';
import {getPageStyles} from './styles';

const {DATE_AND_TIME} = CustomStatusDurationEnum;
const FIXED_DURATIONS = Object.values(CustomStatusDurationEnum).filter((duration) => duration !== DATE_AND_TIME);

const messages = defineMessages({custom: {id: 'custom_status.expiry_dropdown.custom', defaultMessage: 'Custom'}});

type Props = PropsOf<typeof Screens.CUSTOM_STATUS_CLEAR_AFTER>;
type OnDone = ScreenCallbacks[typeof Screens.CUSTOM_STATUS_CLEAR_AFTER];
/** `expiresAt` is only set when the user has picked a date or a time. */
type Choice = Parameters<OnDone>[0];

export function openClearAfter(props: Props, isModal: boolean, onDone: OnDone): void {
  setCallback(Screens.CUSTOM_STATUS_CLEAR_AFTER, onDone);
  if (isModal) {
    navigateToScreen(Screens.CUSTOM_STATUS_CLEAR_AFTER, props);
  } else {
    navigateToScreenWithBaseRoute(getRouterPath(Screens.CUSTOM_STATUS), Screens.CUSTOM_STATUS_CLEAR_AFTER, props);
  }
}

export function CustomStatusClearAfter({initialDuration}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const page = getPageStyles(theme);
  const {database} = useServer();
  const user = useObserved(() => observeCurrentUser(database), [database]);
  const onDone = useCallbackScreen(Screens.CUSTOM_STATUS_CLEAR_AFTER);
  const [choice, setChoice] = useState<Choice>({duration: initialDuration});
  const isCustom = choice.duration === DATE_AND_TIME;

  const end = choice.expiresAt ? Date.parse(choice.expiresAt) : undefined;

  const [done] = useOneAtATime(() => {
    onDone?.(choice);
    return navigateBack();
  });
  useHeaderButton({
    text: intl.formatMessage(statusMessages.done),
    onPress: done,
    disabled: useHasPassed(end),
    testID: 'custom_status_clear_after.done.button',
  });

  return (
    <ScrollView
      role='radiogroup'
      style={page.page}
      contentContainerStyle={page.content}
      testID='custom_status_clear_after.screen'
    >
      <View style={page.block}>
        {FIXED_DURATIONS.map((duration, index) => (
          <Fragment key={duration}>
            {index > 0 && <View style={page.divider} />}
            <ClearAfterMenuItem
              label={CST[duration]}
              isSelected={duration === choice.duration}
              onPress={() => setChoice({duration})}
            />
          </Fragment>
        ))}
      </View>
      <View style={page.block}>
        <ClearAfterMenuItem
          label={messages.custom}
          isSelected={isCustom}
          onPress={() => setChoice({...choice, duration: DATE_AND_TIME})}
          mark={
            choice.expiresAt && (
              <CustomStatusExpiry
                time={choice.expiresAt}
                showToday
                showTimeCompulsory
                style={[page.note, {color: theme.linkColor}]}
              />
            )
          }
        />
        {isCustom && (
          <DateTimeSelector
            timezone={getUserTimezone(user)}
            handleChange={(time) => setChoice({duration: DATE_AND_TIME, expiresAt: time.toIsoUtc()})}
          />
        )}
        <PastTime time={end} />
      </View>
    </ScrollView>
  );
}

type ItemProps = {label: MessageDescriptor; isSelected: boolean; onPress: () => void; mark?: ReactNode};

function ClearAfterMenuItem({label, isSelected, onPress, mark}: ItemProps) {
  const theme = useTheme();
  const page = getPageStyles(theme);
  return (
    <TouchFeedback litOnHover role='radio' aria-checked={isSelected} onPress={onPress} style={page.row}>
      <Text style={[page.text, page.fill]}>{useIntl().formatMessage(label)}</Text>
      {isSelected && (mark || <VimbraIcon name='check' size={24} color={theme.buttonBg} />)}
    </TouchFeedback>
  );
}
