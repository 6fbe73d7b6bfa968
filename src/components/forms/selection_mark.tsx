import {VimbraIcon} from '@/components/vimbra_icon';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

/** The ring at the end of a row of which several can be picked. */
export function SelectionMark({selected}: {selected: boolean}) {
  const theme = useTheme();
  const color = selected ? theme.buttonBg : dimmedColor(theme);
  return <VimbraIcon name={selected ? 'check-circle' : 'circle-outline'} size={28} color={color} />;
}
