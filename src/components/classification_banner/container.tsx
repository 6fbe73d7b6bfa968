import {type ReactNode, useEffect, useMemo, useRef} from 'react';
import {StyleSheet, View} from 'react-native';
import {SafeAreaInsetsContext, useSafeAreaInsets} from 'react-native-safe-area-context';

import {fetchClassificationBanner} from '@/actions/remote/classification';
import {CLASSIFICATION_BANNER_TOTAL_HEIGHT} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeClassificationBannerState} from '@/database/queries/classification';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {useServer} from '@/database/server_context';
import {startDetached} from '@/utils/detached';

import {GlobalClassificationBanner} from './banner';

/** Shows the server's classification above all its screens, which make room for it as for the status bar. */
export function ClassificationBannerContainer({children}: {children: ReactNode}) {
  const {database} = useServer();
  const banner = useObserved(() => observeClassificationBannerState(database), [database]);
  const insets = useSafeAreaInsets();
  const room = banner?.visible ? CLASSIFICATION_BANNER_TOTAL_HEIGHT : 0;
  const insetsBelow = useMemo(() => ({...insets, top: insets.top + room}), [insets, room]);
  useFreshClassification();

  return (
    <View style={styles.screens}>
      <SafeAreaInsetsContext value={insetsBelow}>{children}</SafeAreaInsetsContext>
      {banner && (
        <View style={[styles.overlay, {top: insets.top}]}>
          <GlobalClassificationBanner {...banner} />
        </View>
      )}
    </View>
  );
}

/** Keeps what has been fetched already, but fetches it anew when the server turns the markings on or off. */
function useFreshClassification() {
  const {serverUrl, database} = useServer();
  const isEnabled = useObserved(
    () => observeConfigBooleanValue(database, 'FeatureFlagClassificationMarkings'),
    [database],
  );
  const fetchedFor = useRef<string>(undefined);

  useEffect(() => {
    if (isEnabled !== undefined) {
      const force = fetchedFor.current === serverUrl;
      fetchedFor.current = serverUrl;
      startDetached(fetchClassificationBanner(serverUrl, {force}), 'fetchClassificationBanner');
    }
  }, [serverUrl, isEnabled]);
}

const styles = StyleSheet.create({
  screens: {flex: 1},
  overlay: {position: 'absolute', left: 0, right: 0, pointerEvents: 'none'},
});
