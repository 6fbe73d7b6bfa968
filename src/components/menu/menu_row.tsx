import {OptionItem} from '@/components/option_item';
import type {IconName} from '@/components/vimbra_icon';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {SlideUpPanelItem} from './slide_up_panel_item';

type Props = {
  text: string;
  icon: IconName;
  onPress: () => unknown;
  /** Looks like a row of a sheet's menu instead of a row of an option list. */
  inSheet?: boolean;
  /** A text at the right end of the row. Only shown in an option list. */
  info?: string;
  destructive?: boolean;
  testID?: string;
};

/** A row with one action, for actions that are offered both in a sheet and on a screen. */
export function MenuRow({text, icon, onPress, inSheet, info, ...row}: Props) {
  const press = usePreventDoubleTap(() => onPress());
  return inSheet ? (
    <SlideUpPanelItem {...row} text={text} leftIcon={icon} onPress={onPress} />
  ) : (
    <OptionItem {...row} type='default' label={text} icon={icon} info={info} action={() => press()} />
  );
}
