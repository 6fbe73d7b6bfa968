import {ButtonMarkdownText} from '@/components/button/button_markdown_text';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {getStyles} from './styles';

type Props = {
  label: string;
  /** In hex. */
  color: string;
  disabled?: boolean;
  onPress: () => Promise<unknown>;
};

/** A button that an integration has put under a post. It ignores presses while it still handles the last one. */
export function PostButton({label, color, disabled, onPress}: Props) {
  const styles = getStyles(useTheme());
  const [run, isRunning] = useOneAtATime(onPress);
  const bodyStyle = usePressableOpacityStyle([
    styles.button,
    disabled ? styles.disabledButton : {backgroundColor: changeOpacity(color, 0.08)},
  ]);
  return (
    <PressArea onPress={() => run()} disabled={disabled} aria-busy={isRunning} style={bodyStyle}>
      <ButtonMarkdownText value={label} baseStyle={[styles.label, {color}]} />
    </PressArea>
  );
}
