import {type ReactNode, useRef, useState} from 'react';
import {StyleSheet, useWindowDimensions, View, type LayoutChangeEvent} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {device} from '@/platform/device';
import {type PressedPlace, pressedPlace} from '@/platform/sheets';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

type Panel = ReturnType<typeof usePanel>;

const WIDTH = 380;
const MARGIN = 12;
const GAP = 4;

/**
 * With a mouse and a wide window, a sheet opens as a panel beside what was pressed, as high as its content. A sheet
 * that opens again names its earlier place.
 */
export function usePanel(pageHeight: number, earlierPlace?: PressedPlace) {
  const window = useWindowDimensions();
  // The place is read only once: a window that changes its size must not mount the content anew.
  const [place] = useState(() => (device.isDesk() ? (earlierPlace ?? pressedPlace()) : undefined));
  const top = window.height - pageHeight + MARGIN;
  const highest = pageHeight - 2 * MARGIN;
  const [measured, setHeight] = useState<number>();
  const height = Math.min(measured ?? highest, highest);
  return (
    place && {
      box: {...cornerOf(place, height, {...window, top}), width: WIDTH, height, opacity: measured ? 1 : 0},
      highest,
      body: {
        style: styles.body,
        onLayout: ({nativeEvent: {layout}}: LayoutChangeEvent) => setHeight(layout.height),
      },
    }
  );
}

/** Places the panel beneath what was pressed, above it if there is no room, and else at the window's lower edge. */
function cornerOf(place: PressedPlace, height: number, window: {width: number; height: number; top: number}) {
  const [right, bottom] = [window.width - WIDTH - MARGIN, window.height - height - MARGIN];
  const beneath = place.y + place.height + GAP;
  const above = place.y - height - GAP;
  return {
    left: Math.max(MARGIN, Math.min(place.x, right)),
    top: beneath <= bottom ? beneath : above >= window.top ? Math.min(above, bottom) : bottom,
  };
}

export function PanelFrame({panel, children, ...outside}: FrameProps) {
  const theme = useTheme();
  return (
    <View style={StyleSheet.absoluteFill}>
      <Outside {...outside} />
      <View style={[getStyles(theme).panel, panel.box]}>{children}</View>
    </View>
  );
}

export type OutsideProps = {onPress: () => void; onPageHeight: (height: number) => void};

/** Fills the page behind the sheet. A press on it closes the sheet. */
export function Outside({onPress, onPageHeight}: OutsideProps) {
  const isPressed = useRef(false);
  return (
    <PressArea
      // The finger that has opened the sheet by a long press may still lift here, which some browsers call a click.
      onPressIn={() => (isPressed.current = true)}
      onPress={() => isPressed.current && onPress()}
      onLayout={({nativeEvent: {layout}}) => onPageHeight(layout.height)}
      role='none'
      tabIndex={-1}
      style={styles.outside}
    />
  );
}

type FrameProps = OutsideProps & {panel: NonNullable<Panel>; children: ReactNode};

const styles = StyleSheet.create({
  outside: {position: 'absolute', inset: 0, cursor: 'auto'},
  body: {flexGrow: 0, flexShrink: 0, flexBasis: 'auto'},
});

const getStyles = makeStyleSheetFromTheme((theme) => ({
  panel: {
    // The panel is placed in the window, not in the page, which begins lower while a call's bar is above it.
    position: 'fixed' as 'absolute',
    overflow: 'hidden',
    borderRadius: 8,
    backgroundColor: theme.centerChannelBg,
    // Unlike a shadow, the outline stays in forced colours.
    outlineStyle: 'solid',
    outlineWidth: 1,
    outlineColor: changeOpacity(theme.centerChannelColor, 0.16),
    boxShadow: '0 12px 32px rgba(0,0,0,0.24)',
  },
}));
