import type {MessageDescriptor} from 'react-intl';

/** In the order in which the picker lists them. */
export const CustomStatusDurationEnum = {
  DONT_CLEAR: '',
  THIRTY_MINUTES: 'thirty_minutes',
  ONE_HOUR: 'one_hour',
  FOUR_HOURS: 'four_hours',
  TODAY: 'today',
  THIS_WEEK: 'this_week',
  DATE_AND_TIME: 'date_and_time',
} as const;

type CustomStatusDuration = (typeof CustomStatusDurationEnum)[keyof typeof CustomStatusDurationEnum];

/** The label of each duration. */
export const CST: Record<CustomStatusDuration, MessageDescriptor> = {
  [CustomStatusDurationEnum.DONT_CLEAR]: {
    id: 'custom_status.expiry_dropdown.dont_clear',
    defaultMessage: "Don't clear",
  },
  [CustomStatusDurationEnum.THIRTY_MINUTES]: {
    id: 'custom_status.expiry_dropdown.thirty_minutes',
    defaultMessage: '30 minutes',
  },
  [CustomStatusDurationEnum.ONE_HOUR]: {id: 'custom_status.expiry_dropdown.one_hour', defaultMessage: '1 hour'},
  [CustomStatusDurationEnum.FOUR_HOURS]: {id: 'custom_status.expiry_dropdown.four_hours', defaultMessage: '4 hours'},
  [CustomStatusDurationEnum.TODAY]: {id: 'custom_status.expiry_dropdown.today', defaultMessage: 'Today'},
  [CustomStatusDurationEnum.THIS_WEEK]: {id: 'custom_status.expiry_dropdown.this_week', defaultMessage: 'This week'},
  [CustomStatusDurationEnum.DATE_AND_TIME]: {
    id: 'custom_status.expiry_dropdown.date_and_time',
    defaultMessage: 'Date and Time',
  },
};

export const CUSTOM_STATUS_TEXT_CHARACTER_LIMIT = 100;
export const CUSTOM_STATUS_TIME_PICKER_INTERVALS_IN_MINUTES = 30;

/** The event that tells the account screen that the server refused a status. */
export const SET_CUSTOM_STATUS_FAILURE = 'set_custom_status_failure';
