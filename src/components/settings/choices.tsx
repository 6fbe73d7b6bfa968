import {useIntl, type MessageDescriptor} from 'react-intl';
import {View} from 'react-native';

import {OptionItem} from '@/components/option_item';

type Choice<Value> = {value: Value; label: MessageDescriptor; description?: MessageDescriptor};

type Props<Value> = {choices: ReadonlyArray<Choice<Value>>; chosen?: Value; onChoose: (value: Value) => void};

/** Rows of which one is chosen. */
export function SettingChoices<Value>({choices, chosen, onChoose}: Props<Value>) {
  const {formatMessage} = useIntl();
  return (
    <View role='radiogroup'>
      {choices.map(({value, label, description}) => (
        <OptionItem
          key={String(value)}
          type='radio'
          label={formatMessage(label)}
          description={description && formatMessage(description)}
          selected={value === chosen}
          action={() => onChoose(value)}
        />
      ))}
    </View>
  );
}
