import {OptionItem} from '@/components/option_item';
import {isIconName} from '@/components/vimbra_icon';
import {showAlert} from '@/platform/alerts';

import {useBooleanProp, useDropdownProp, useNumberProp, useStringProp} from '../editors';
import {Showcase} from '../showcase';

const TYPES = ['none', 'toggle', 'arrow', 'default', 'radio', 'remove', 'select', 'link'] as const;

export function OptionItemComponentLibrary() {
  const label = useStringProp('label', 'Option Item Label');
  const description = useStringProp('description', 'This is a description for the option item');
  const icon = useStringProp('icon', '');
  const iconColor = useStringProp('iconColor', '');
  const info = useStringProp('info', 'Info text');
  const type = useDropdownProp('type', 'default', TYPES);
  const selected = useBooleanProp('selected');
  const destructive = useBooleanProp('destructive');
  const inline = useBooleanProp('inline');
  const lines = useNumberProp('descriptionNumberOfLines', 1);
  const longInfo = useBooleanProp('longInfo');
  const isCalm = useBooleanProp('nonDestructiveDescription');
  const hasCheck = useBooleanProp('isRadioCheckmark');
  const picture = icon.value ? {uri: icon.value} : undefined;
  return (
    <Showcase
      editors={[
        label,
        description,
        icon,
        iconColor,
        info,
        type,
        selected,
        destructive,
        inline,
        lines,
        longInfo,
        isCalm,
        hasCheck,
      ]}
      varied={{type: type.value}}
      draw={(props) => (
        <OptionItem
          type={props.type}
          label={label.value}
          description={description.value}
          icon={isIconName(icon.value) ? icon.value : picture}
          iconColor={iconColor.value}
          info={info.value}
          selected={selected.value}
          destructive={destructive.value}
          inline={inline.value}
          descriptionNumberOfLines={lines.value}
          longInfo={longInfo.value}
          nonDestructiveDescription={isCalm.value}
          isRadioCheckmark={hasCheck.value}
          action={(value: string | boolean) => showAlert('Action triggered!', `Value: ${value}`)}
          onRemove={() => showAlert('Remove triggered!')}
          testID='optionItem.cl'
        />
      )}
    />
  );
}
