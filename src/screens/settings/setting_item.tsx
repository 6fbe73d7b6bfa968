import {OptionItem, type OptionItemProps} from '@/components/option_item';
import {navigateToSettingsScreen} from '@/managers/navigation/navigate';
import type {PlainScreen} from '@/managers/navigation/screen_props';

type Row = Pick<OptionItemProps, 'label' | 'icon' | 'info' | 'testID'> & {isLink?: boolean};

/** A page that takes props is opened by the caller. */
type Props = Row & ({screen: PlainScreen; open?: undefined} | {screen?: undefined; open: () => void});

/** A row that leads to another page of the settings. */
export function SettingItem({screen, open, isLink, ...row}: Props) {
  const leave = () => (open ? open() : navigateToSettingsScreen(screen));
  return <OptionItem {...row} type={isLink ? 'link' : 'default'} action={leave} />;
}
