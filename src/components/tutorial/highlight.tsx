import {type ReactNode, type RefObject, useEffect, useEffectEvent, useState} from 'react';
import {Modal, Pressable, StyleSheet, useWindowDimensions, type View} from 'react-native';
import Svg, {Path} from 'react-native-svg';

import {SECOND} from '@/constants/durations';
import {device} from '@/platform/device';
import {useDropSecondPress} from '@/platform/focus';
import {startTimer} from '@/platform/time';
import {isLight} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {useBackKey} from '@/utils/hooks/use_back_key';

type Bounds = {startX: number; startY: number; endX: number; endY: number};

type Props = {
  itemRef: RefObject<View | null>;
  itemBorderRadius?: number;
  onDismiss: () => void;
  /** Called one second after the item has been highlighted. */
  onShow?: () => void;
  /** The card with the explanation, in the middle of the window. */
  children: ReactNode;
};

/** Dims the window except for one item, until a press anywhere or the back key. */
export function TutorialHighlight({itemRef, itemBorderRadius = 0, onDismiss, onShow, children}: Props) {
  const [bounds, setBounds] = useState<Bounds>();
  const isMeasured = bounds !== undefined && bounds.endX > 0;
  const reportShown = useEffectEvent(() => onShow?.());

  useDropSecondPress();
  useBackKey(() => onDismiss());

  useEffect(() => {
    const timer = isMeasured ? startTimer(SECOND, () => reportShown()) : undefined;
    return () => timer?.cancel();
  }, [isMeasured]);

  const measure = () =>
    itemRef.current?.measureInWindow((x, y, width, height) =>
      setBounds({startX: x, startY: y, endX: x + width, endY: y + height}),
    );

  return (
    <Modal transparent statusBarTranslucent animationType='fade' onRequestClose={onDismiss}>
      <Pressable role='button' onPress={onDismiss} onLayout={measure} style={styles.window} testID='tutorial_highlight'>
        {isMeasured && <HighlightItem itemBounds={bounds} borderRadius={itemBorderRadius} />}
        {isMeasured && children}
      </Pressable>
    </Modal>
  );
}

function HighlightItem({itemBounds, borderRadius}: {itemBounds: Bounds; borderRadius: number}) {
  const {width, height} = useWindowDimensions();
  const window = {startX: 0, startY: 0, endX: width, endY: height + device.statusBarHeight};
  return (
    <Svg width='100%' height='100%' style={StyleSheet.absoluteFill} aria-hidden>
      <Path
        d={constructRectangularPathWithBorderRadius(window, itemBounds, borderRadius)}
        fill={isLight(useTheme().centerChannelBg) ? 'black' : 'white'}
        fillOpacity={0.3}
        fillRule='evenodd'
      />
    </Svg>
  );
}

function constructRectangularPathWithBorderRadius(outer: Bounds, item: Bounds, radius: number) {
  return outlineOf(outer, 0) + outlineOf(item, radius);
}

function outlineOf({startX, startY, endX, endY}: Bounds, radius: number) {
  const corner = (right: number, down: number) => `a${radius} ${radius} 0 0 1 ${right * radius} ${down * radius}`;
  return [
    `M${startX + radius} ${startY}`,
    `H${endX - radius}${corner(1, 1)}`,
    `V${endY - radius}${corner(-1, 1)}`,
    `H${startX + radius}${corner(-1, -1)}`,
    `V${startY + radius}${corner(1, -1)}Z`,
  ].join('');
}

const styles = StyleSheet.create({
  window: {flex: 1, alignItems: 'center', justifyContent: 'center', cursor: 'auto', outlineWidth: 0},
});
