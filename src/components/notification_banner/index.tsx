import {useEffect, useRef} from 'react';
import {StyleSheet, Text, View} from 'react-native';
import {Gesture, GestureDetector} from 'react-native-gesture-handler';
import Animated, {useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {openNotification} from '@/actions/remote/notification';
import {PressArea} from '@/components/press/press_area';
import {ALERT} from '@/constants/live_region';
import {type Banner, InAppNotificationStore, useBanner} from '@/managers/notifications/banner_store';
import {useIsTablet} from '@/platform/device';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {NotificationIcon} from './icon';

const DISMISS_POSITION = -130;
const SWIPE_DISTANCE = 20;
const SLIDE_MS = 300;
const SHOWN_MS = 5000;
const LEAVING_MS = 1000;

/** Shows a notification inside the app while the app is in front, where the system shows none. */
export function InAppNotificationContainer() {
  const banner = useBanner();
  return banner ? <InAppNotification {...banner} onDismiss={InAppNotificationStore.dismiss} /> : null;
}

function InAppNotification({notification, serverUrl, serverName, onDismiss}: Banner & {onDismiss: () => void}) {
  const {payload} = notification;
  const {top} = useSafeAreaInsets();
  const width = useIsTablet() ? 500 : '95%';
  const {slideStyle, slideAway, isLeaving} = useSlide(notification, top, onDismiss);
  const swipeUp = Gesture.Pan().activeOffsetY(-SWIPE_DISTANCE).runOnJS(true).onStart(slideAway);

  const open = usePreventDoubleTap(() => {
    // A browser also counts the end of a swipe as a click.
    if (isLeaving()) {
      return;
    }
    onDismiss();
    if (payload.channel_id) {
      startDetached(openNotification(serverUrl, notification), 'Opening a notification');
    }
  });

  return (
    <GestureDetector gesture={swipeUp}>
      <Animated.View
        {...ALERT}
        style={[styles.card, {top: top + 4, width}, slideStyle]}
        testID='in_app_notification.screen'
      >
        <PressArea onPress={open} style={styles.row}>
          <NotificationIcon serverUrl={serverUrl} payload={payload} />
          <View style={styles.texts}>
            {payload.channel_name ? (
              <Text numberOfLines={1} style={styles.title}>
                {payload.channel_name}
              </Text>
            ) : null}
            <Text numberOfLines={2} style={styles.message}>
              {payload.message}
            </Text>
            {serverName ? (
              <Text numberOfLines={1} style={styles.server}>
                {serverName}
              </Text>
            ) : null}
          </View>
        </PressArea>
      </Animated.View>
    </GestureDetector>
  );
}

/** Slides in, and away after a while. For a further notification it slides out and in again. */
function useSlide(notification: Banner['notification'], topInset: number, onGone: () => void) {
  const hiddenShare = useSharedValue(1);
  const phase = useRef<'new' | 'shown' | 'leaving'>('new');
  const timer = useLatestTimer();

  function slideOut(ms: number, then: () => void) {
    hiddenShare.set(withTiming(1, {duration: SLIDE_MS}));
    timer.start(ms, then);
  }

  function slideAway() {
    phase.current = 'leaving';
    slideOut(LEAVING_MS, onGone);
  }

  function slideIn() {
    phase.current = 'shown';
    hiddenShare.set(withTiming(0, {duration: SLIDE_MS}));
    timer.start(SHOWN_MS, slideAway);
  }

  const present = useLatestCallback(() => (phase.current === 'new' ? slideIn() : slideOut(SLIDE_MS, slideIn)));
  useEffect(present, [notification, present]);

  const slideStyle = useAnimatedStyle(() => ({
    transform: [{translateY: hiddenShare.get() * (DISMISS_POSITION - topInset)}],
  }));
  return {slideStyle, slideAway, isLeaving: () => phase.current === 'leaving'};
}

// Dark in every theme, like the system's own.
const styles = StyleSheet.create({
  card: {
    position: 'absolute',
    zIndex: 1000,
    alignSelf: 'center',
    borderRadius: 12,
    backgroundColor: 'rgba(0, 0, 0, 0.88)',
  },
  row: {flexDirection: 'row', alignItems: 'center', paddingHorizontal: 12, paddingVertical: 8},
  texts: {flex: 1, justifyContent: 'center', minHeight: 60, marginLeft: 10},
  title: {...typography('Body', 100, 'SemiBold'), color: 'white'},
  message: {...typography('Body', 100), color: 'white'},
  server: {...typography('Body', 50), color: 'rgba(255, 255, 255, 0.64)', marginTop: 5},
});
