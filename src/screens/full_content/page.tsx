import type {ReactNode} from 'react';
import {ScrollView, StyleSheet, Text} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {SCROLLING_BOTH_WAYS} from '@/platform/clipping';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

type Props = {children: ReactNode; testID: string};

/** The frame of the screens that show a part of a message which is too large for the list. */
export function FullContentPage({children, testID}: Props) {
  const backgroundColor = useTheme().centerChannelBg;
  return (
    <SafeAreaView edges={['left', 'right', 'bottom']} style={[styles.page, {backgroundColor}]} testID={testID}>
      {children}
    </SafeAreaView>
  );
}

export function ScrollBothWays({children, testID}: Props) {
  return (
    <ScrollView style={SCROLLING_BOTH_WAYS.outer} contentContainerStyle={styles.fill}>
      <ScrollView
        horizontal
        nestedScrollEnabled
        style={SCROLLING_BOTH_WAYS.inner}
        contentContainerStyle={styles.content}
        testID={testID}
      >
        {children}
      </ScrollView>
    </ScrollView>
  );
}

/** For a screen without the content that its opener should have passed, as after a reload. */
export function CannotDisplay({text}: {text: string}) {
  return <Text style={[styles.notice, {color: useTheme().dndIndicator}]}>{text}</Text>;
}

const styles = StyleSheet.create({
  page: {flex: 1},
  fill: {flexGrow: 1},
  content: {alignItems: 'flex-start'},
  notice: {...typography('Body', 200), margin: 24},
});
