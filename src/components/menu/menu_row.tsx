import {OptionItem} from '@/components/option_item';
import type {IconName} from '@/components/vimbra_icon';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {SlideUpPanelItem, type SlideUpPanelItemProps} from './slide_up_panel_item';

type Props = Pick<SlideUpPanelItemProps, 'destructive' | 'onPress' | 'testID' | 'text'> & {
  leftIcon: IconName;
  /** Looks like a row of a sheet's menu instead of a row of an option list. */
  inSheet?: boolean;
  /** A text at the right end of the row. Only shown in an option list. */
  info?: string;
};

/** A row with one action, for actions that are offered both in a sheet and on a screen. */
export function MenuRow({inSheet, info, ...row}: Props) {
  const press = usePreventDoubleTap(() => row.onPress());
  return inSheet ? (
    <SlideUpPanelItem {...row} />
  ) : (
    <OptionItem
      type='default'
      label={row.text}
      icon={row.leftIcon}
      destructive={row.destructive}
      info={info}
      action={() => press()}
      testID={row.testID}
    />
  );
}
