import {OptionItem} from '@/components/option_item';
import type {IconName} from '@/components/vimbra_icon';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {SlideUpPanelItem} from './slide_up_panel_item';

type Props = {
  text: string;
  icon: IconName;
  onPress: () => unknown;
  /** It looks like the rows of a sheet's menu, and not like those of an option list. */
  inSheet?: boolean;
  /** Stands at the right end, in an option list. */
  info?: string;
  destructive?: boolean;
  testID?: string;
};

/** A row that does one thing, for whatever is offered both in a sheet and on a screen. */
export function MenuRow({text, icon, onPress, inSheet, info, ...row}: Props) {
  const press = usePreventDoubleTap(() => onPress());
  return inSheet ? (
    <SlideUpPanelItem {...row} text={text} leftIcon={icon} onPress={onPress} />
  ) : (
    <OptionItem {...row} type='default' label={text} icon={icon} info={info} action={() => press()} />
  );
}
