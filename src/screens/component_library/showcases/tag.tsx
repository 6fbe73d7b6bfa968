import {Tag} from '@/components/labels/tag';
import {isIconName} from '@/components/vimbra_icon';

import {useBooleanProp, useDropdownProp, useStringProp} from '../editors';
import {Showcase} from '../showcase';

export function TagComponentLibrary() {
  const message = useStringProp('message', 'Tag text');
  const icon = useStringProp('icon', 'check');
  const hasIcon = useBooleanProp('useIcon', true);
  const uppercase = useBooleanProp('uppercase', true);
  const type = useDropdownProp('type', 'general', ['general', 'info', 'danger', 'success', 'warning', 'infoDim']);
  const size = useDropdownProp('size', 's', ['xs', 's', 'm']);
  return (
    <Showcase
      editors={[message, icon, hasIcon, uppercase, type, size]}
      varied={{type: type.value, size: size.value}}
      inline
      draw={(props) => (
        <Tag
          {...props}
          message={message.value}
          icon={hasIcon.value && isIconName(icon.value) ? icon.value : undefined}
          uppercase={uppercase.value}
          testID='tag-example'
        />
      )}
    />
  );
}
