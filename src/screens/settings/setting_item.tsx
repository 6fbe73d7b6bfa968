import {OptionItem, type OptionItemProps} from '@/components/option_item';
import type {ScreenName} from '@/constants/screens';
import {navigateToSettingsScreen} from '@/managers/navigation/navigate';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

type Props = Pick<OptionItemProps, 'label' | 'icon' | 'info' | 'testID'> & {
  screen: ScreenName;
  isLink?: boolean;
  params?: object;
};

/** A row that leads to another page of the settings. */
export function SettingItem({screen, params, isLink, ...row}: Props) {
  const open = usePreventDoubleTap(() => navigateToSettingsScreen(screen, params));
  return <OptionItem {...row} type={isLink ? 'link' : 'default'} action={open} />;
}
