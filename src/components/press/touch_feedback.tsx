import type {ReactNode} from 'react';
import {StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';

import {PressArea, type PressAreaProps, type PressState} from './press_area';

export type TouchFeedbackProps = Omit<PressAreaProps, 'children' | 'style'> & {
  /** 'opacity' dims the content, 'native' ripples on Android and lays a colour under it in a browser. */
  type?: 'opacity' | 'native' | 'none';
  /** Lights up under the mouse. Meant for a row or a bare icon, where dimming would hardly show. */
  litOnHover?: boolean;
  /** For a row without side padding: the light reaches a little beyond its ends. */
  isFlush?: boolean;
  activeOpacity?: number;
  underlayColor?: string;
  borderlessRipple?: boolean;
  rippleRadius?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

const HOVERED_OPACITY = 0.85;
const NEUTRAL_UNDERLAY = 'rgba(128,128,128,0.16)';
const LIT = {backgroundColor: NEUTRAL_UNDERLAY};
const PAST_THE_ENDS = {boxShadow: `-8px 0 ${NEUTRAL_UNDERLAY}, 8px 0 ${NEUTRAL_UNDERLAY}`};

/** The app's touchable. One that shows only an icon needs an `accessibilityLabel`. */
export function TouchFeedback({
  type = 'opacity',
  litOnHover,
  isFlush,
  activeOpacity = 0.6,
  underlayColor = NEUTRAL_UNDERLAY,
  borderlessRipple,
  rippleRadius,
  style,
  children,
  ...props
}: TouchFeedbackProps) {
  if (type !== 'native') {
    const underMouse = litOnHover
      ? [LIT, isFlush && PAST_THE_ENDS]
      : {opacity: Math.max(activeOpacity, HOVERED_OPACITY)};
    const dim = ({pressed, hovered}: PressState) => [hovered && underMouse, pressed && {opacity: activeOpacity}];
    return (
      <PressArea {...props} style={(state) => [style, type === 'opacity' && dim(state)]}>
        {children}
      </PressArea>
    );
  }

  const underlay = () => [
    borderlessRipple && rippleRadius ? circleOf(rippleRadius) : fillOf(style),
    {backgroundColor: underlayColor},
  ];
  return (
    <PressArea
      {...props}
      style={style}
      android_ripple={{color: underlayColor, borderless: borderlessRipple, radius: rippleRadius}}
    >
      {({pressed, hovered}) => (
        <>
          {hovered !== undefined && (pressed || hovered) && <View style={[underlay(), !pressed && {opacity: 0.6}]} />}
          {children}
        </>
      )}
    </PressArea>
  );
}

function fillOf(style: StyleProp<ViewStyle>): ViewStyle {
  return {position: 'absolute', inset: 0, pointerEvents: 'none', borderRadius: StyleSheet.flatten(style)?.borderRadius};
}

function circleOf(radius: number): ViewStyle {
  const size = {width: 2 * radius, height: 2 * radius, margin: -radius, borderRadius: radius};
  return {position: 'absolute', top: '50%', left: '50%', pointerEvents: 'none', ...size};
}
