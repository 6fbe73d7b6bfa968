import Sheet, {BottomSheetBackdrop, BottomSheetScrollView, type BottomSheetBackdropProps} from '@gorhom/bottom-sheet';
import {useCallback, useImperativeHandle, useRef, useState, type Ref, type RefObject} from 'react';
import {useIntl} from 'react-intl';
import {useWindowDimensions, View, type StyleProp, type ViewProps, type ViewStyle} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {PressArea} from '@/components/press/press_area';
import type {ScreenName} from '@/constants/screens';
import type {SheetContent} from '@/managers/navigation/sheet';
import {useIsTablet} from '@/platform/device';
import {adaptSheet} from '@/platform/sheets';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {hapticFeedback} from '@/utils/device';
import {useDidMount} from '@/utils/hooks/use_did_mount';

import {FootRoom, SHEET_FOOT_ID} from './foot';
import {Outside, type OutsideProps, PanelFrame, usePanel} from './panel';
import {SHEET_PADDING, useSheetBottomRoom} from './sizes';
import {useClosing} from './use_closing';

export type BottomSheetRef = {close: () => void};

export type BottomSheetProps = SheetContent & {
  /** The route that draws the sheet, and goes when the sheet closes. */
  screen: ScreenName;
  /** For screen readers, if the content has no title. */
  name?: string;
  initialSnapIndex?: number;
  contentStyle?: StyleProp<ViewStyle>;
  ref?: Ref<BottomSheetRef>;
  testID?: string;
};

/** The first snap point is the closed sheet. For a fitted sheet, the library adds one for the height of its content. */
const FITTED = [1];
const HALF = [1, '50%', '80%'];
const SPRING = {damping: 50, mass: 0.3, stiffness: 121.6, overshootClamping: true, energyThreshold: 0.01};
/** The sheet's body is the dialog and has the name, so the library's container around it gets none. */
const UNNAMED = {accessible: false, accessibilityRole: null, accessibilityLabel: null};
/**
 * A panel has three snap points too, because content asks for the third one when it wants to be seen whole. That one
 * lies slightly below the top: the library ignores a position of exactly 0 when its container has just changed its
 * height, and the panel would stay empty.
 */
const PANEL_POINTS = [1, 2, '99.99%'];
const AT_ONCE = {duration: 0};
const HANDLE_HEIGHT = 24;
const TABLET_SIDE_SHARE = 0.2;
const MAX_WIDTH = 660;

export function BottomSheet({
  screen,
  name,
  renderContent,
  fits,
  initialSnapIndex = 1,
  footerComponent,
  place,
  contentStyle,
  ref,
  testID,
}: BottomSheetProps) {
  const styles = getStyles(useTheme());
  const insets = useSafeAreaInsets();
  const bottomRoom = useSheetBottomRoom();
  const {width, height} = useWindowDimensions();
  const isTablet = useIsTablet();
  const sheet = useRef<Sheet>(null);
  const {close, onClosed, isClosing} = useClosing(screen, () => sheet.current?.close());
  useImperativeHandle(ref, () => ({close}));
  useDidMount(hapticFeedback);
  // The pages are lower than the window while the bar of a call lies above them.
  const [pageHeight, setPageHeight] = useState(height);
  const backdrop = useCallback(
    (props: BottomSheetBackdropProps) => <Backdrop {...props} onPress={close} onPageHeight={setPageHeight} />,
    [close],
  );
  const panel = usePanel(pageHeight, place);
  const room = panel ? SHEET_PADDING / 2 : fits ? bottomRoom : insets.bottom;

  const body = (
    <Body
      sheet={sheet}
      name={name}
      aria-modal={!isTablet}
      aria-owns={footerComponent && SHEET_FOOT_ID}
      style={[
        styles.body,
        fits !== 'list' && [styles.padded, !footerComponent && {paddingBottom: room}],
        contentStyle,
        panel?.body.style,
        // Without a limit, a list would draw all its rows before the sheet has measured itself.
        fits !== 'content' && {maxHeight: panel?.highest ?? height},
      ]}
      onLayout={panel?.body.onLayout}
      testID={testID && `${testID}.screen`}
    >
      {renderContent()}
      {fits && footerComponent && <FootRoom />}
      <CloseForReaders onPress={close} />
    </Body>
  );
  const content =
    fits === 'content' ? (
      <BottomSheetScrollView keyboardShouldPersistTaps='handled'>{body}</BottomSheetScrollView>
    ) : (
      body
    );
  if (panel) {
    return (
      <PanelFrame panel={panel} onPress={close} onPageHeight={setPageHeight}>
        <Sheet
          ref={sheet}
          index={PANEL_POINTS.length - 1}
          snapPoints={PANEL_POINTS}
          animateOnMount={false}
          animationConfigs={AT_ONCE}
          enableDynamicSizing={false}
          enableContentPanningGesture={false}
          backgroundComponent={null}
          handleComponent={null}
          footerComponent={footerComponent}
          {...UNNAMED}
        >
          {content}
        </Sheet>
      </PanelFrame>
    );
  }
  return (
    <Sheet
      ref={sheet}
      index={initialSnapIndex}
      snapPoints={fits ? FITTED : HALF}
      onChange={(index) => index <= 0 && onClosed()}
      onClose={onClosed}
      animationConfigs={SPRING}
      enableDynamicSizing={Boolean(fits)}
      // One point lower than the window's top, as in `PANEL_POINTS`: at the very top, a high sheet would leave the
      // window when a phone is turned.
      maxDynamicContentSize={pageHeight - insets.top - 1}
      topInset={insets.top}
      style={[
        isTablet && {marginHorizontal: Math.max(width * TABLET_SIDE_SHARE, (width - MAX_WIDTH) / 2)},
        // A press on a closing sheet is meant for the page beneath.
        isClosing && styles.outOfReach,
      ]}
      backdropComponent={backdrop}
      backgroundComponent={Background}
      handleComponent={Handle}
      footerComponent={footerComponent}
      {...UNNAMED}
    >
      {content}
    </Sheet>
  );
}

function Body({sheet, name, ...props}: ViewProps & {sheet: RefObject<Sheet | null>; name?: string}) {
  const view = useRef<View>(null);
  useDidMount(() => adaptSheet(view.current, () => sheet.current?.expand()));
  const options = useIntl().formatMessage({id: 'generic.options', defaultMessage: 'Options'});
  return <View {...props} ref={view} role='dialog' aria-label={name ?? options} />;
}

/** A button only for screen readers. Others close the sheet by its handle, its backdrop or Escape. */
function CloseForReaders({onPress}: {onPress: () => void}) {
  const label = useIntl().formatMessage({id: 'channel_info.close', defaultMessage: 'Close'});
  return (
    <PressArea
      onPress={() => onPress()}
      tabIndex={-1}
      accessibilityLabel={label}
      style={getStyles(useTheme()).unseen}
      testID='bottom_sheet.close'
    />
  );
}

function Backdrop({onPress, onPageHeight, ...props}: BottomSheetBackdropProps & OutsideProps) {
  return (
    <BottomSheetBackdrop
      {...props}
      appearsOnIndex={1}
      disappearsOnIndex={0}
      opacity={0.6}
      pressBehavior='none'
      {...UNNAMED}
      accessibilityHint={null}
    >
      {/* The library's own handler would also hear the second half of the double press that opened the sheet. */}
      <Outside onPress={onPress} onPageHeight={onPageHeight} />
    </BottomSheetBackdrop>
  );
}

function Background() {
  return <View style={getStyles(useTheme()).background} />;
}

function Handle() {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.handle}>
      <View style={styles.grip} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  background: {
    position: 'absolute',
    inset: 0,
    top: HANDLE_HEIGHT,
    pointerEvents: 'none',
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
    backgroundColor: theme.centerChannelBg,
    boxShadow: '0 8px 24px rgba(0,0,0,0.12)',
  },
  handle: {height: HANDLE_HEIGHT, alignItems: 'center', justifyContent: 'center'},
  grip: {width: 40, height: 4, borderRadius: 2, backgroundColor: '#fff'},
  outOfReach: {pointerEvents: 'none'},
  unseen: {position: 'absolute', bottom: 0, left: 0, width: 1, height: 1},
  body: {flexGrow: 1, flexShrink: 1},
  padded: {paddingHorizontal: SHEET_PADDING, paddingTop: SHEET_PADDING},
}));
