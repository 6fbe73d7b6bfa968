import type {ReactNode} from 'react';
import {StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';

import {PressArea, type PressAreaProps, type PressState} from './press_area';

export type TouchFeedbackProps = Omit<PressAreaProps, 'children' | 'style'> & {
  /** 'opacity' dims the content, 'native' ripples on Android and lays a colour under it in a browser. */
  type?: 'opacity' | 'native' | 'none';
  activeOpacity?: number;
  underlayColor?: string;
  borderlessRipple?: boolean;
  rippleRadius?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

const HOVERED_OPACITY = 0.85;
const NEUTRAL_UNDERLAY = 'rgba(128,128,128,0.16)';

/** The app's touchable. One that shows only an icon needs an `accessibilityLabel`. */
export function TouchFeedback({
  type = 'opacity',
  activeOpacity = 0.6,
  underlayColor = NEUTRAL_UNDERLAY,
  borderlessRipple,
  rippleRadius,
  style,
  children,
  ...props
}: TouchFeedbackProps) {
  if (type !== 'native') {
    const dim = ({pressed, hovered}: PressState) =>
      pressed ? {opacity: activeOpacity} : hovered && {opacity: Math.max(activeOpacity, HOVERED_OPACITY)};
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
