import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import Animated from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {useTheme} from '@/theme/provider';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';

import {Background} from './background';
import {useScreenTransitionAnimation} from './transition';

type BackdropProps = {animated?: boolean; testID?: string; children?: ReactNode};
type Props = BackdropProps & {maxWidth?: number; startsAtTop?: boolean};

const SPACE_ABOVE_KEYBOARD = 62;
const SPACE_BELOW = 32;
export const COLUMN_GAP = 24;

/** A column in the middle of the sign-in background, which scrolls clear of the keyboard. */
export function SignInScreen({maxWidth = 600, startsAtTop, children, ...backdrop}: Props) {
  // The header is clear, and its arrow must not lie on what scrolls.
  const belowHeader = {marginTop: useDefaultHeaderHeight()};
  const padding = {paddingBottom: useSafeAreaInsets().bottom + SPACE_BELOW};
  return (
    <SignInBackdrop {...backdrop}>
      <KeyboardAwareScrollView
        bounces={false}
        bottomOffset={SPACE_ABOVE_KEYBOARD}
        keyboardDismissMode='on-drag'
        keyboardShouldPersistTaps='handled'
        style={belowHeader}
        contentContainerStyle={[styles.page, padding, !startsAtTop && styles.centred]}
      >
        <View style={[styles.column, {maxWidth}]}>{children}</View>
      </KeyboardAwareScrollView>
    </SignInBackdrop>
  );
}

/** The background and the transition alone, for content with a layout of its own. */
export function SignInBackdrop({animated, testID, children}: BackdropProps) {
  const theme = useTheme();
  const transition = useScreenTransitionAnimation(animated);
  return (
    <View style={styles.screen} testID={testID}>
      <Background theme={theme} />
      <Animated.View style={[styles.content, transition]}>{children}</Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: {flex: 1, overflow: 'hidden'},
  content: {flex: 1},
  page: {flexGrow: 1, alignItems: 'center'},
  centred: {justifyContent: 'center'},
  column: {width: '100%', gap: COLUMN_GAP, paddingHorizontal: 24},
});
