import {type ReactNode, useEffect, useState} from 'react';
import {Freeze} from 'react-freeze';
import {StyleSheet, View} from 'react-native';

import {TAB_SLIDE_MS} from '@/components/tabs/use_tab_slide';
import {type HomeTab, Screens} from '@/constants/screens';
import {useAndroidHomeTabBackHandler} from '@/managers/navigation/back';

import {HOME_TABS} from './tabs';

type Props = {isSelected: boolean; children: ReactNode};

/** A browser leaves the other tabs beneath the selected one, where the keyboard would still reach them. */
const OUT_OF_REACH = {inert: true};

export function TabScene({routeName, isSelected, children}: Props & {routeName: string}) {
  const tab = HOME_TABS.find(({name}) => name === routeName)?.name;
  return (
    <View style={styles.scene} {...(!isSelected && OUT_OF_REACH)}>
      {tab && tab !== Screens.CHANNEL_LIST ? (
        <RestingTab tab={tab} isSelected={isSelected}>
          {children}
        </RestingTab>
      ) : (
        children
      )}
    </View>
  );
}

/** The back key leads from it to the channel list, and it does not draw while another tab shows. */
function RestingTab({tab, isSelected, children}: Props & {tab: HomeTab}) {
  const [hasSettled, setHasSettled] = useState(false);
  useAndroidHomeTabBackHandler(tab);

  // Frozen at once, it would never learn that it has lost the focus.
  useEffect(() => {
    const timer = setTimeout(() => setHasSettled(!isSelected), isSelected ? 0 : TAB_SLIDE_MS);
    return () => clearTimeout(timer);
  }, [isSelected]);

  return <Freeze freeze={hasSettled && !isSelected}>{children}</Freeze>;
}

const styles = StyleSheet.create({scene: {flex: 1}});
