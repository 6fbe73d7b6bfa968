import {BottomSheetFooter, type BottomSheetFooterProps, useBottomSheetInternal} from '@gorhom/bottom-sheet';
import type {ReactNode} from 'react';
import {View} from 'react-native';
import Animated, {useAnimatedStyle} from 'react-native-reanimated';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {SHEET_PADDING, useSheetBottomRoom} from './sizes';

type Props = Omit<BottomSheetFooterProps, 'children'> & {children: ReactNode};

/** The dialog refers to its foot by this id, because the library draws the foot outside the dialog. */
export const SHEET_FOOT_ID = 'bottom_sheet.foot';

/** What a sheet's `footerComponent` draws. */
export function SheetFoot({children, ...props}: Props) {
  return (
    <BottomSheetFooter {...props}>
      <View nativeID={SHEET_FOOT_ID}>{children}</View>
    </BottomSheetFooter>
  );
}

/** A foot of buttons, with the room beneath them. */
export function SheetButtons({children, ...props}: Props) {
  const styles = getStyles(useTheme());
  return (
    <SheetFoot {...props}>
      <View style={[styles.buttons, {paddingBottom: useSheetBottomRoom()}]}>{children}</View>
    </SheetFoot>
  );
}

/** As high as the foot, which would otherwise cover the end of a fitted sheet's content. */
export function FootRoom() {
  const {animatedLayoutState} = useBottomSheetInternal();
  const style = useAnimatedStyle(() => ({height: Math.max(0, animatedLayoutState.get().footerHeight)}));
  return <Animated.View style={style} />;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  buttons: {
    gap: 10,
    paddingTop: SHEET_PADDING,
    paddingHorizontal: SHEET_PADDING,
    borderTopWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.08),
    backgroundColor: theme.centerChannelBg,
  },
}));
