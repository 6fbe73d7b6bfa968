import {useEffect} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';

import {Events} from '@/constants';
import type {ScreenName} from '@/constants/screens';
import {goBackFrom} from '@/managers/navigation/navigate';
import type {SheetContent} from '@/managers/navigation/sheet';
import {events} from '@/platform/events';
import {useTheme} from '@/theme/provider';

type Props = Pick<SheetContent, 'renderContent'> & Partial<SheetContent> & {screen: ScreenName};

// Not built yet.
export function BottomSheet({screen, renderContent, snapPoints}: Props) {
  const theme = useTheme();
  const height = snapPoints?.[1];
  useEffect(() => {
    const subscription = events.on(Events.CLOSE_BOTTOM_SHEET, () => goBackFrom(screen));
    return () => subscription.remove();
  }, [screen]);
  return (
    <View style={styles.backdrop}>
      <Pressable style={styles.beside} onPress={() => goBackFrom(screen)} />
      <View style={{height: typeof height === 'number' ? height : '50%', backgroundColor: theme.centerChannelBg}}>
        {renderContent()}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({backdrop: {flex: 1, backgroundColor: '#00000099'}, beside: {flex: 1}});
