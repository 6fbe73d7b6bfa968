import {type ReactNode, useEffect, useRef} from 'react';
import {StyleSheet, View} from 'react-native';

import {type HomeTab, Screens} from '@/constants/screens';
import {useAndroidHomeTabBackHandler} from '@/managers/navigation/back';
import {TabInFront} from '@/managers/security/cover';
import {isOnControlByKeys, sayPage} from '@/platform/focus';

import {HOME_TABS} from './tabs';

type Props = {routeName: string; isSelected: boolean; children: ReactNode};

/** A browser leaves the other tabs beneath the selected one, where the keyboard would still reach them. */
const OUT_OF_REACH = {inert: true};

/**
 * Hidden tabs are still drawn when something changes. Freezing them by a `Suspense` that never resolves makes React
 * render without end as soon as there are three.
 */
export function TabScene({routeName, isSelected, children}: Props) {
  const tab = HOME_TABS.find(({name}) => name === routeName)?.name;
  const scene = useRef<View>(null);
  useEffect(() => {
    // On the bar beneath, the next Tab would leave the app.
    if (isSelected && isOnControlByKeys()) {
      sayPage(scene.current);
    }
  }, [isSelected]);
  return (
    <View ref={scene} style={styles.scene} {...(!isSelected && OUT_OF_REACH)}>
      {tab && tab !== Screens.CHANNEL_LIST && <BackToChannelList tab={tab} />}
      <TabInFront value={isSelected}>{children}</TabInFront>
    </View>
  );
}

function BackToChannelList({tab}: {tab: HomeTab}) {
  useAndroidHomeTabBackHandler(tab);
  return null;
}

const styles = StyleSheet.create({scene: {flex: 1}});
