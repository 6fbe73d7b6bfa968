import {Text} from 'react-native';

import {EmojiWrapper} from '@/components/emoji';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {reEmoji, reEmoticon, reMain} from '@/constants/emoji';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {getEmoticonName} from '@/utils/emoji/text';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {getStyles} from './styles';

type Props = {
  /** Emoji names and emoticons in it are drawn as emoji. */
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
  const labelStyle = [styles.label, {color}];
  return (
    <PressArea onPress={() => run()} disabled={disabled} aria-busy={isRunning} style={bodyStyle}>
      <Text style={labelStyle}>
        {splitLabel(label).map(({literal, emojiName}, index) =>
          emojiName ? (
            <EmojiWrapper key={index} emojiName={emojiName} literal={literal} textStyle={labelStyle} />
          ) : (
            literal
          ),
        )}
      </Text>
    </PressArea>
  );
}

function splitLabel(label: string) {
  const pieces: {literal: string; emojiName?: string}[] = [];
  let rest = label;
  while (rest) {
    const code = reEmoji.exec(rest);
    const emoji = (code ?? reEmoticon.exec(rest))?.[0];
    const literal = emoji || reMain.exec(rest)?.[0] || rest;
    pieces.push({literal, emojiName: code?.[1] ?? (emoji && getEmoticonName(emoji))});
    rest = rest.slice(literal.length);
  }
  return pieces;
}
