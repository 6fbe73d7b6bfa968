import type {ReactNode} from 'react';
import {Pressable, Text, View, type AccessibilityProps, type ViewProps} from 'react-native';
import Animated, {Easing, useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {ALERT} from '@/constants/live_region';
import type {Theme} from '@/constants/themes';
import {aroundText} from '@/constants/view';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {VimbraIcon} from '../vimbra_icon';
import {getLabelPositions} from './label_positions';

type FloatingInputContainerProps = {
  /** Instead of the theme in force. */
  theme?: Theme;
  label: string;
  children: ReactNode;
  hasValue: boolean;
  /** The height of the box without its border, for texts of the usual size. */
  defaultHeight: number;
  canGrow?: boolean;
  wrapChildren?: boolean;
  focused: boolean;
  /** The label floats although there is no value. */
  focusedLabel: boolean;
  /** Called for a press on the box or its label. */
  focus?: () => void;
  /** 'button' for a box without a text input, which Tab then reaches itself. */
  role?: AccessibilityProps['role'];
  editable?: boolean;
  error?: string;
  errorId?: string;
  /** For a box with a role: see `describedBy`. */
  description?: object;
  hideErrorIcon?: boolean;
  helpText?: string;
  onLayout?: ViewProps['onLayout'];
  testID?: string;
};

const BOX_PADDING = {paddingTop: aroundText(12), paddingBottom: aroundText(12), paddingHorizontal: 16};
const RESTING_LABEL = typography('Body', 200);
const FLOATING_LABEL = typography('Body', 25);
const [RESTING_TOP, FLOATING_TOP] = getLabelPositions(BOX_PADDING, RESTING_LABEL, FLOATING_LABEL);
/** The longest label inside the box, in letters. On a phone a longer one would be cut off, so it stands above. */
const LONGEST_IN_BOX = 36;
const LABEL_MOVE = {duration: 100, easing: Easing.linear};

/** The box of a form's field, with its label, its error and its help. */
export function FloatingInputContainer({editable = true, ...props}: FloatingInputContainerProps) {
  const themeInForce = useTheme();
  const {theme = themeInForce, label, focused, error, helpText, role, testID} = props;
  const styles = getStyles(theme);
  const isFloating = props.hasValue || props.focusedLabel;
  const accent = focused ? theme.buttonBg : error && theme.errorTextColor;
  const isAbove = label.length > LONGEST_IN_BOX;
  const borderWidth = isFloating ? 2 : 1;
  const height = aroundText(props.defaultHeight) + 2 * borderWidth;

  const labelPlace = useAnimatedStyle(() => ({
    top: withTiming(isFloating ? FLOATING_TOP : RESTING_TOP, LABEL_MOVE),
  }));
  const labelSize = useAnimatedStyle(() => ({
    fontSize: withTiming((isFloating ? FLOATING_LABEL : RESTING_LABEL).fontSize, LABEL_MOVE),
  }));

  return (
    <View style={styles.field} onLayout={props.onLayout}>
      <Pressable
        onPress={() => !focused && editable && props.focus?.()}
        role={role}
        accessible={Boolean(role)}
        tabIndex={role && editable ? 0 : -1}
        {...props.description}
        style={!role && styles.withoutRing}
      >
        {isAbove ? (
          <Text aria-hidden={!role} style={[styles.label, styles.labelAbove]}>
            {label}
          </Text>
        ) : (
          <Animated.View style={[styles.labelPlace, isFloating && styles.floatingLabel, labelPlace]}>
            {isFloating && label !== '' && <View style={[styles.gap, {height: borderWidth + 2}]} />}
            <Animated.Text
              numberOfLines={1}
              aria-hidden={!role}
              style={[styles.label, accent ? {color: accent} : null, labelSize]}
            >
              {label}
            </Animated.Text>
          </Animated.View>
        )}
        <View
          style={[
            styles.box,
            {borderWidth},
            props.canGrow ? {minHeight: height} : {height},
            props.wrapChildren && styles.wrapping,
            accent ? {borderColor: accent} : null,
            !editable && styles.readOnly,
          ]}
        >
          {props.children}
        </View>
      </Pressable>
      {Boolean(error?.trim()) && (
        <View nativeID={props.errorId} style={styles.errorLine} {...ALERT}>
          {!props.hideErrorIcon && <VimbraIcon name='alert-outline' style={styles.errorIcon} />}
          <Text style={styles.error} testID={testID && `${testID}.error`}>
            {error}
          </Text>
        </View>
      )}
      {Boolean(helpText) && <Text style={styles.help}>{helpText}</Text>}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  field: {width: '100%'},
  withoutRing: {outlineStyle: 'solid', outlineWidth: 0},
  box: {
    ...BOX_PADDING,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
    backgroundColor: theme.centerChannelBg,
  },
  wrapping: {flexWrap: 'wrap'},
  readOnly: {backgroundColor: changeOpacity(theme.centerChannelColor, 0.16)},
  labelPlace: {position: 'absolute', left: 16, zIndex: 10, maxWidth: 315},
  label: {
    fontFamily: RESTING_LABEL.fontFamily,
    color: changeOpacity(theme.centerChannelColor, 0.8),
    userSelect: 'none',
  },
  floatingLabel: {paddingHorizontal: 4},
  labelAbove: {...RESTING_LABEL, marginBottom: 4},
  // Hides the border behind the label, but not the fill of a read-only box. It covers a pixel more on each side,
  // because a zoomed page may draw the border slightly off.
  gap: {position: 'absolute', top: -FLOATING_TOP - 1, left: 0, right: 0, backgroundColor: theme.centerChannelBg},
  errorLine: {flexDirection: 'row', gap: 7, paddingTop: 5},
  errorIcon: {fontSize: 14, lineHeight: 16, color: theme.errorTextColor},
  error: {...typography('Body', 75), flexShrink: 1, color: theme.errorTextColor},
  help: {...typography('Body', 75), paddingTop: 5, color: changeOpacity(theme.centerChannelColor, 0.8)},
}));
