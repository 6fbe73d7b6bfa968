import {Portal} from '@gorhom/portal';
import {type ReactNode, useEffect, useEffectEvent, useRef, useState} from 'react';
import {RawIntlProvider, useIntl} from 'react-intl';
import {type LayoutRectangle, StyleSheet, useWindowDimensions, View} from 'react-native';
import {clamp} from 'react-native-reanimated';
import {delay} from 'rxjs';

import {ALERT} from '@/constants/live_region';
import {aroundText} from '@/constants/view';
import {dropSecondPress} from '@/platform/focus';
import {handsMove$} from '@/utils/hands';
import {useBackKey} from '@/utils/hooks/use_back_key';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';

type Props = {
  visible: boolean;
  onClose: () => void;
  /** At the top only if there is room. */
  placement: 'top' | 'bottom';
  /** For letters of the usual size, and if the window is wide enough. */
  width: number;
  /** Drawn on white in every theme, and above all screens, where it cannot use the current server. */
  content: ReactNode;
  children: ReactNode;
};

const ARROW_SIZE = 12;
const MARGIN = 10;
const FOLLOW_EVERY_MS = 100;
/** The bubble stays until the press that closes it has ended. Otherwise a press on it would reach what lies beneath. */
const PRESS_ENDS_MS = 500;

/** A bubble that points at the view it wraps. The next letter or press closes it, and reaches what it was meant for. */
export function Tooltip({visible, children, ...bubble}: Props) {
  const intl = useIntl();
  const window = useWindowDimensions();
  const wrapped = useRef<View>(null);
  const [anchor, setAnchor] = useState<LayoutRectangle>();

  // The wrapped view may still be sliding in, and no event tells when it moves, so it is measured again and again.
  useEffect(() => {
    if (!visible) {
      return undefined;
    }
    const measure = () =>
      wrapped.current?.measureInWindow((x, y, width, height) =>
        setAnchor((last) => (last?.x === x && last.y === y && last.width === width ? last : {x, y, width, height})),
      );
    measure();
    const timer = setInterval(measure, FOLLOW_EVERY_MS);
    return () => clearInterval(timer);
  }, [visible, window]);

  return (
    <View ref={wrapped} collapsable={false}>
      {children}
      {visible && anchor && (
        <Portal>
          <RawIntlProvider value={intl}>
            <Bubble {...bubble} anchor={anchor} />
          </RawIntlProvider>
        </Portal>
      )}
    </View>
  );
}

type BubbleProps = Omit<Props, 'visible' | 'children'> & {anchor: LayoutRectangle};

function Bubble({anchor, onClose, placement, width: usualWidth, content}: BubbleProps) {
  const window = useWindowDimensions();
  const [height = 0, measure] = useMeasuredSize('height');
  const width = Math.min(aroundText(usualWidth), window.width - 2 * MARGIN);
  const middle = anchor.x + anchor.width / 2;
  const left = clamp(middle - width / 2, MARGIN, window.width - width - MARGIN);
  const isAbove = placement === 'top' && anchor.y - ARROW_SIZE - height >= MARGIN;
  const lowestTop = window.height - height - MARGIN;
  const edge = isAbove ? anchor.y - ARROW_SIZE : Math.min(anchor.y + anchor.height + ARROW_SIZE, lowestTop);

  const close = useEffectEvent(onClose);
  useEffect(() => {
    const closing = handsMove$.pipe(delay(PRESS_ENDS_MS)).subscribe(() => close());
    return () => {
      // The bubble's button closes it at once, and the second half of a double press must not reach what lies beneath.
      if (!closing.closed) {
        dropSecondPress();
      }
      closing.unsubscribe();
    };
  }, []);
  useBackKey(() => onClose());

  return (
    <View style={[StyleSheet.absoluteFill, styles.around, {opacity: height && 1}]}>
      <View {...ALERT} onLayout={measure} style={[styles.bubble, {left, top: isAbove ? edge - height : edge, width}]}>
        {content}
      </View>
      <View style={[styles.arrow, {left: middle - ARROW_SIZE / 2, top: edge - ARROW_SIZE / 2}]} />
    </View>
  );
}

const styles = StyleSheet.create({
  around: {pointerEvents: 'box-none'},
  bubble: {position: 'absolute', borderRadius: 8, backgroundColor: 'white', boxShadow: '0 2px 12px rgba(0,0,0,0.4)'},
  arrow: {
    position: 'absolute',
    width: ARROW_SIZE,
    height: ARROW_SIZE,
    backgroundColor: 'white',
    transform: [{rotate: '45deg'}],
  },
});
