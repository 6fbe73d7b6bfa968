import {View} from 'react-native';

import type {DatePickerDriver} from '.';

/** A test chooses with `fireEvent(picker, 'change', {type: 'set'}, date)`. */
export const driver: DatePickerDriver = {
  DatePicker: ({testID, accessibilityLabel}) => <View testID={testID} accessibilityLabel={accessibilityLabel} />,
};
