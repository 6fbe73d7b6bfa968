/*
 * Puts a form's fields in a scrolling column that keeps clear of the screen's bottom and side
 * insets.
 */
import type {ReactNode} from 'react';
import {StyleSheet} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {PAGE_COLUMN} from '@/constants/view';
import {KeyboardAwareScrollView} from '@/platform/keyboard';

/** The fields of a small form, one below the other. */
export function FormPage({children, testID}: {children: ReactNode; testID: string}) {
  // With taps set to "handled", a button or toggle reacts to the first tap while the keyboard is
  // open.
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID={testID}>
      <KeyboardAwareScrollView keyboardShouldPersistTaps='handled' contentContainerStyle={styles.column}>
        {children}
      </KeyboardAwareScrollView>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: {flex: 1},
  column: {...PAGE_COLUMN, gap: 16, paddingVertical: 20},
});
