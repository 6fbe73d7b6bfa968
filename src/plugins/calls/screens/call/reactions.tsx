import {LinearGradient} from 'expo-linear-gradient';
import {useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';

import {EmojiWrapper} from '@/components/emoji';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {spokenEmojiName} from '@/utils/emoji/names';

import {raiseHand, sendReaction, unraiseHand} from '../../in_call';
import type {ReactionStreamEntry} from '../../state';
import {makeCallsTheme} from '../../theme';

const REACTIONS = [
  {name: '+1', unified: '1F44D'},
  {name: 'clap', unified: '1F44F'},
  {name: 'joy', unified: '1F602'},
  {name: 'heart', unified: '2764-FE0F'},
];

/** What everybody has sent lately, the newest first. The oldest fade out. */
export function ReactionStream({stream}: {stream: readonly ReactionStreamEntry[]}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const {callsBg} = makeCallsTheme(theme);
  return (
    <View style={styles.stream} testID='call.reaction_stream'>
      {stream.map(({name, literal, count}) => (
        <View key={name} style={styles.pill}>
          <EmojiWrapper emojiName={name} literal={literal} size={18} />
          <Text style={styles.count}>{count}</Text>
        </View>
      ))}
      <LinearGradient
        colors={[changeOpacity(callsBg, 0), callsBg]}
        start={{x: 0.75, y: 0}}
        end={{x: 1, y: 0}}
        style={styles.fade}
      />
    </View>
  );
}

/** A press changes nothing by itself. The hand and the reactions show once the server has sent their events. */
export function ReactionBar({isHandRaised, isLandscape}: {isHandRaised: boolean; isLandscape: boolean}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const {formatMessage} = useIntl();
  const {callsBg} = makeCallsTheme(theme);
  const buttonStyle = usePressableOpacityStyle(styles.button);
  const handStyle = usePressableOpacityStyle(isHandRaised ? styles.raisedHand : styles.hand);
  const color = isHandRaised ? callsBg : changeOpacity(theme.buttonColor, 0.75);
  return (
    <View style={[styles.bar, isLandscape && styles.landscapeBar]}>
      <PressArea onPress={isHandRaised ? unraiseHand : raiseHand} style={handStyle} testID='call.hand'>
        <VimbraIcon name={isHandRaised ? 'hand-right-outline-off' : 'hand-right'} size={24} color={color} />
        <Text numberOfLines={2} style={[styles.label, {color}]}>
          {isHandRaised
            ? formatMessage({id: 'mobile.calls_lower_hand', defaultMessage: 'Lower hand'})
            : formatMessage({id: 'mobile.calls_raise_hand', defaultMessage: 'Raise hand'})}
        </Text>
      </PressArea>
      {REACTIONS.map((reaction) => (
        <PressArea
          key={reaction.name}
          onPress={() => sendReaction(reaction)}
          style={buttonStyle}
          accessibilityLabel={spokenEmojiName(reaction.name)}
          testID={`call.react.${reaction.name}`}
        >
          <EmojiWrapper emojiName={reaction.name} size={24} />
        </PressArea>
      ))}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => {
  const button = {
    height: 48,
    minWidth: 48,
    maxWidth: 160,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 30,
    backgroundColor: changeOpacity(theme.buttonColor, 0.08),
  } as const;
  return {
    stream: {height: 48, flexDirection: 'row', alignItems: 'center', gap: 8, paddingLeft: 14, overflow: 'hidden'},
    pill: {
      height: 30,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 8,
      borderRadius: 15,
      backgroundColor: changeOpacity('#ffffff', 0.16),
    },
    count: {...typography('Body', 75, 'SemiBold'), color: '#fff'},
    fade: {...StyleSheet.absoluteFill, pointerEvents: 'none'},
    bar: {height: 64, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 4},
    landscapeBar: {height: 60, justifyContent: 'center', gap: 12},
    button,
    hand: {...button, flexShrink: 1},
    raisedHand: {...button, flexShrink: 1, backgroundColor: theme.buttonColor},
    label: {...typography('Body', 100, 'SemiBold'), flexShrink: 1, marginLeft: 6},
  };
});
