import {LinearGradient} from 'expo-linear-gradient';
import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {View} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {VimbraIcon} from '@/components/vimbra_icon';
import {CLIPPED} from '@/platform/clipping';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

type Props = {
  maxHeight: number;
  onExpand: () => void;
  /** Always shows the button for the full view, even if everything fits, and lets the content itself be pressed. */
  alwaysExpands?: boolean;
  /** The least width of the content. What does not fit fades out on the right. */
  contentMinWidth?: number;
  /** Set if the caller has left out rows, or columns, of the content. */
  hasMoreBelow?: boolean;
  hasMoreRight?: boolean;
  /** The padding of the frame around the preview. The lower fade covers it too. */
  containerPadding?: number;
  testID: string;
  children: ReactNode;
};

const FADE_SIZE = 20;

/** Shows the beginning of something large. Its edges fade where it is cut off, and a press opens the whole. */
export function ClippedPreview({
  maxHeight,
  alwaysExpands,
  contentMinWidth = 0,
  containerPadding = 0,
  testID,
  ...props
}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const [width, measureWindow] = useMeasuredSize('width');
  const [height = 0, measureContent] = useMeasuredSize('height');
  const expand = usePreventDoubleTap(props.onExpand);
  const pressedStyle = usePressableOpacityStyle();

  const isCutBelow = props.hasMoreBelow || height > maxHeight;
  const isCutRight = props.hasMoreRight || contentMinWidth > (width ?? Infinity);
  const expands = alwaysExpands || isCutBelow || isCutRight;
  const fade = [changeOpacity(theme.centerChannelColor, 0), changeOpacity(theme.centerChannelColor, 0.1)] as const;
  const outset = -containerPadding;

  return (
    <View>
      <PressArea
        role='none'
        tabIndex={-1}
        disabled={!expands}
        onPress={() => expand()}
        style={pressedStyle}
        testID={testID}
      >
        <View style={[CLIPPED, {maxHeight}]} onLayout={measureWindow}>
          <View
            style={[{minWidth: contentMinWidth}, expands && !alwaysExpands && styles.untouchable]}
            onLayout={measureContent}
            testID={`${testID}.content`}
          >
            {props.children}
          </View>
        </View>
      </PressArea>
      {isCutRight && <LinearGradient colors={fade} start={[0, 0]} end={[1, 0]} style={styles.rightFade} />}
      {isCutBelow && (
        <LinearGradient colors={fade} style={[styles.lowerFade, {bottom: outset, left: outset, right: outset}]} />
      )}
      {expands && (
        <ExpandButton isOnCorner={alwaysExpands} onPress={() => expand()} testID={`${testID}.expand.button`} />
      )}
    </View>
  );
}

/** With `isOnCorner` the button lies on the corner, where it hides nothing even if the content is shown whole. */
function ExpandButton({isOnCorner, ...props}: {isOnCorner?: boolean; onPress: () => void; testID: string}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const label = useIntl().formatMessage({id: 'clipped_preview.expand', defaultMessage: 'Show all'});
  return (
    <PressArea
      {...props}
      accessibilityLabel={label}
      hitSlop={8}
      style={usePressableOpacityStyle([styles.button, isOnCorner && styles.onCorner])}
    >
      <VimbraIcon name='arrow-expand' size={14} color={theme.linkColor} />
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  untouchable: {pointerEvents: 'none'},
  lowerFade: {position: 'absolute', height: FADE_SIZE, pointerEvents: 'none'},
  rightFade: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    width: FADE_SIZE,
    borderRightWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
    pointerEvents: 'none',
  },
  button: {
    position: 'absolute',
    right: -4,
    bottom: -8,
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 17,
    borderWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
    backgroundColor: theme.centerChannelBg,
  },
  onCorner: {right: -14, bottom: -14, width: 28, height: 28},
}));
