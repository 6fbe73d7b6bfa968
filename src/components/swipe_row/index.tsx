import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native';
import {GestureDetector} from 'react-native-gesture-handler';
import Animated, {useAnimatedStyle} from 'react-native-reanimated';

import {otherWaysToLongPress} from '@/components/press/long_press';
import {TouchFeedback, type TouchFeedbackProps} from '@/components/press/touch_feedback';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

import {VimbraIcon} from '../vimbra_icon';
import {OPTION_SIZE, type SwipeAction, SwipeOption} from './option';
import {useSwipe} from './use_swipe';

type Props = Pick<TouchFeedbackProps, 'accessibilityLabel' | 'role' | 'testID'> & {
  /** The name of what the row shows. With it, a screen reader can tell the buttons of the rows apart. */
  name: string;
  actions: SwipeAction[];
  isOpen: boolean;
  onOpenChange: (isOpen: boolean) => void;
  /** Only called while the row is closed. A press on an open row closes it. */
  onPress: () => void;
  /** Opens a sheet with further actions. If set, a long press and the row's button call it. */
  onOptions?: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

const GAP = 12;
const TOGGLE_WIDTH = 44;

/**
 * A row with actions behind its right edge. A swipe shows them, and for mouse and keyboard a button on the row does.
 */
export function SwipeRow({name, actions, isOpen, onOpenChange, onPress, onOptions, style, children, ...props}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const width = actions.length * OPTION_SIZE + GAP;
  const {pan, progress, unlessDragged} = useSwipe({width, isOpen, onOpenChange});
  const sliding = useAnimatedStyle(() => ({transform: [{translateX: -width * progress.get()}]}));

  return (
    <GestureDetector gesture={pan} touchAction='pan-y'>
      <View style={styles.frame} collapsable={false}>
        <Animated.View style={sliding}>
          <TouchFeedback
            litOnHover
            {...props}
            {...otherWaysToLongPress(onOptions ?? (() => onOpenChange(true)), {timesTouches: Boolean(onOptions)})}
            onLongPress={onOptions && unlessDragged(onOptions)}
            onPress={unlessDragged(isOpen ? () => onOpenChange(false) : onPress)}
            style={[style, styles.row]}
          >
            {children}
          </TouchFeedback>
          <TouchFeedback
            accessibilityLabel={intl.formatMessage(
              {id: 'swipe_row.actions', defaultMessage: 'Actions for {name}'},
              {name},
            )}
            aria-expanded={onOptions ? undefined : isOpen}
            onPress={unlessDragged(onOptions ?? (() => onOpenChange(!isOpen)))}
            style={styles.toggle}
          >
            <VimbraIcon name='dots-vertical' size={20} color={dimmedColor(theme)} />
          </TouchFeedback>
        </Animated.View>
        <View aria-hidden={!isOpen} style={[styles.options, !isOpen && styles.hiddenOptions]}>
          {actions.map((action, place) => (
            <SwipeOption
              {...action}
              key={action.text}
              onPress={unlessDragged(action.onPress)}
              isReachable={isOpen}
              positionX={(actions.length - place) * OPTION_SIZE}
              progress={progress}
              style={place === 0 && styles.firstOption}
            />
          ))}
        </View>
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  frame: {overflow: 'hidden', borderRadius: 8, userSelect: 'none'},
  row: {paddingRight: TOGGLE_WIDTH},
  toggle: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    width: TOGGLE_WIDTH,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
  },
  options: {position: 'absolute', top: 0, right: 0, bottom: 0, flexDirection: 'row'},
  hiddenOptions: {pointerEvents: 'none'},
  firstOption: {borderTopLeftRadius: 8, borderBottomLeftRadius: 8},
});
