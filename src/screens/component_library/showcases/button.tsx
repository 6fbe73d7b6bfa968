import {Button} from '@/components/button';
import {isIconName} from '@/components/vimbra_icon';
import {showAlert} from '@/platform/alerts';

import {useBooleanProp, useDropdownProp, useStringProp} from '../editors';
import {Showcase} from '../showcase';

export function ButtonComponentLibrary() {
  const text = useStringProp('text', 'Some text');
  const disabled = useBooleanProp('disabled');
  const size = useDropdownProp('size', 'm', ['xs', 's', 'm', 'lg']);
  const emphasis = useDropdownProp('emphasis', 'primary', ['primary', 'secondary', 'tertiary', 'link']);
  const iconName = useStringProp('iconName', '', true);
  const isIconOnTheRight = useBooleanProp('isIconOnTheRight');
  const showLoader = useBooleanProp('showLoader');
  const isInverted = useBooleanProp('isInverted');
  const isDestructive = useBooleanProp('isDestructive');
  return (
    <Showcase
      editors={[text, disabled, size, emphasis, iconName, isIconOnTheRight, showLoader, isInverted, isDestructive]}
      varied={{size: size.value, emphasis: emphasis.value}}
      draw={(props) => (
        <Button
          {...props}
          text={text.value}
          disabled={disabled.value}
          iconName={isIconName(iconName.value) ? iconName.value : undefined}
          isIconOnTheRight={isIconOnTheRight.value}
          showLoader={showLoader.value}
          isInverted={isInverted.value}
          isDestructive={isDestructive.value}
          onPress={() => showAlert('Button pressed!')}
        />
      )}
    />
  );
}
