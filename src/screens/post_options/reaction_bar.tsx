import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {useWindowDimensions, View} from 'react-native';

import {toggleReaction} from '@/actions/remote/reaction';
import {EmojiWrapper} from '@/components/emoji';
import {PressArea} from '@/components/press/press_area';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useServer} from '@/database/server_context';
import {openEmojiPicker} from '@/managers/navigation/openers';
import {afterSheet} from '@/managers/navigation/sheet';
import {tellingFailure} from '@/managers/snack_bar';
import {device, useIsTablet} from '@/platform/device';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {getEmojiFirstAlias, spokenEmojiName} from '@/utils/emoji/names';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {unique} from '@/utils/lists';

const SMALL_ICON_BREAKPOINT = 410;
const SMALL = {side: 44, emoji: 28};
const LARGE = {side: 48, emoji: 32};
const DEFAULT_EMOJIS = ['+1', 'smiley', 'white_check_mark', 'heart', 'eyes', 'raised_hands'];

/** A button for each of the user's latest reactions, and one for all others. */
export function ReactionBar({postId, recent}: {postId: string; recent: readonly string[]}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {serverUrl} = useServer();
  // A desk shows the options in a narrow menu.
  const isMenu = device.isDesk();
  const {side, emoji} = useWindowDimensions().width < SMALL_ICON_BREAKPOINT || isMenu ? SMALL : LARGE;
  const isTablet = useIsTablet();
  const toggle = (name: string) => afterSheet(() => tellingFailure(toggleReaction(serverUrl, postId, name)));
  const [react] = useOneAtATime(toggle);
  const [pick] = useOneAtATime(() => afterSheet(() => openEmojiPicker(toggle)));

  return (
    <View style={[styles.bar, isTablet && !isMenu && styles.tabletBar]}>
      {mergeRecentWithDefault(recent).map((name) => (
        <Square
          key={name}
          side={side}
          label={spokenEmojiName(name)}
          onPress={() => react(name)}
          testID={`reaction.${name}`}
        >
          <EmojiWrapper emojiName={name} size={emoji} />
        </Square>
      ))}
      <Square
        side={side}
        label={intl.formatMessage({id: 'reactions.add', defaultMessage: 'Add reaction'})}
        onPress={() => pick()}
        testID='pick_reaction.button'
      >
        <VimbraIcon name='emoticon-plus-outline' size={LARGE.emoji} style={styles.picker} />
      </Square>
    </View>
  );
}

export function mergeRecentWithDefault(recent: readonly string[]): string[] {
  return unique([...recent.map(getEmojiFirstAlias), ...DEFAULT_EMOJIS]).slice(0, DEFAULT_EMOJIS.length);
}

type SquareProps = {side: number; label: string; onPress: () => void; testID: string; children: ReactNode};

function Square({side, label, testID, ...props}: SquareProps) {
  const styles = getStyles(useTheme());
  return (
    <PressArea
      {...props}
      accessibilityLabel={label}
      style={({pressed, hovered}) => [
        styles.square,
        {width: side, height: side},
        (pressed || hovered) && styles.active,
      ]}
      testID={`post_options.reaction_bar.${testID}`}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  bar: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginBottom: 8,
  },
  tabletBar: {marginTop: 12},
  square: {
    flexShrink: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    outlineOffset: -2,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.04),
  },
  active: {backgroundColor: changeOpacity(theme.buttonBg, 0.08)},
  picker: {color: dimmedColor(theme)},
}));
