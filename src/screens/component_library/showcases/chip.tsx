import {BaseChip} from '@/components/chips/base_chip';
import {VimbraIcon} from '@/components/vimbra_icon';
import {showAlert} from '@/platform/alerts';
import {useTheme} from '@/theme/provider';

import {useBooleanProp, useDropdownProp, useStringProp} from '../editors';
import {Showcase} from '../showcase';

export function ChipComponentLibrary() {
  const theme = useTheme();
  const label = useStringProp('label', 'Chip text');
  const actionIcon = useDropdownProp('actionIcon', 'remove', ['remove', 'downArrow']);
  const hasPrefix = useBooleanProp('hasPrefix');
  return (
    <Showcase
      editors={[label, actionIcon, hasPrefix]}
      varied={{actionIcon: actionIcon.value}}
      inline
      draw={({actionIcon: icon}) => (
        <BaseChip
          label={label.value}
          prefix={hasPrefix.value && <VimbraIcon name='account-outline' size={16} color={theme.centerChannelColor} />}
          action={icon && {icon, onPress: () => showAlert('Action pressed!')}}
          onPress={() => showAlert('Button pressed!')}
          testID='chip-example'
        />
      )}
    />
  );
}
