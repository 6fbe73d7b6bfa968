import {type MessageDescriptor, useIntl} from 'react-intl';

import {OptionItem} from '@/components/option_item';
import type {IconName} from '@/components/vimbra_icon';
import {afterSheet} from '@/managers/navigation/sheet';
import {tellingFailure} from '@/managers/snack_bar';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

type Props = {
  message: MessageDescriptor;
  iconName: IconName;
  isDestructive?: boolean;
  disabled?: boolean;
  /** Runs once the sheet has closed. If it returns an error, the user is told. */
  onPress: () => unknown;
  /** Runs `onPress` at once. It closes the sheet itself if it wants to. */
  keepsSheet?: boolean;
  testID: string;
};

export function BaseOption({message, iconName, isDestructive, disabled, onPress, keepsSheet, testID}: Props) {
  const [press] = useOneAtATime(() => tellingFailure(keepsSheet ? onPress() : afterSheet(onPress)));
  return (
    <OptionItem
      type='default'
      label={useIntl().formatMessage(message)}
      icon={iconName}
      destructive={isDestructive}
      disabled={disabled}
      action={() => press()}
      testID={testID}
    />
  );
}
