import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {LIST_COLUMN} from '@/constants/view';
import {showsWaiting} from '@/managers/choice';

import {LoadingView} from './loading';

type Props = {isBusy: boolean; children: ReactNode; testID: string};

/** Shows a spinner in place of its content while a request runs. After a failure the content is back as it was. */
export function BusyScreen({isBusy, children, testID}: Props) {
  // `WaitingSign` shows a spinner in nearly the same place.
  const hasSign = showsWaiting.useValue();
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID={testID}>
      {isBusy && !hasSign && <LoadingView />}
      <View collapsable={false} aria-busy={isBusy} style={isBusy ? styles.hidden : styles.fill}>
        {children}
      </View>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: LIST_COLUMN,
  fill: {flex: 1},
  hidden: {display: 'none'},
});
