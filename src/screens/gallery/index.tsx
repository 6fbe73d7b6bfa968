import {useEffect, useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {GestureDetector} from 'react-native-gesture-handler';
import Animated, {useAnimatedStyle, useDerivedValue, withTiming} from 'react-native-reanimated';

import {copyPublicLink} from '@/components/files/copy_public_link';
import {type DownloadAction, DownloadWithAction} from '@/components/files/download_with_action';
import type {MenuRules} from '@/components/files/offers';
import {useFileRules} from '@/components/files/use_file_rules';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {useAndroidHardwareBackHandler} from '@/managers/navigation/back';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {device} from '@/platform/device';
import type {GalleryItem} from '@/types/gallery';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';

import {DocumentPage} from './document_page';
import {Footer} from './footer';
import {AT_REST, clamp} from './geometry';
import {SECOND_TAP_MS, useViewerGestures} from './gestures';
import {Header} from './header';
import {ImagePage} from './image_page';
import {type Motion, setZoom, TIMING, useMotion} from './motion';
import {Pager} from './pager';
import {actionsFor, type FooterAction} from './rules';
import {useKeysAndWheel} from './use_keys_and_wheel';
import {useLightbox} from './use_lightbox';
import {VideoPage} from './video';

/** How far the page is pulled until the backdrop is clear, and until the bars are gone. */
const CLEARING_PULL = {backdrop: 300, bars: 40};

/** Taps are ignored for this time after the opening. A second tap on the thumbnail would otherwise reach the viewer. */
const DOUBLE_TAP_MS = 400 + SECOND_TAP_MS;

type Props = PropsOf<typeof Screens.GALLERY>;

export function GalleryScreen(props: Props) {
  const rules = useFileRules();
  useEffect(() => {
    device.unlockOrientation();
    return device.lockPortrait;
  }, []);
  return rules ? <Gallery {...props} rules={rules} /> : null;
}

function Gallery({galleryIdentifier, initialIndex, items, hideActions, rules}: Props & {rules: MenuRules}) {
  const serverUrl = useServerUrl();
  const [index, setIndex] = useState(initialIndex);
  const [hasTurned, setHasTurned] = useState(false);
  const [hasBars, setHasBars] = useState(true);
  const [videoTimes] = useState(() => new Map<string, number>());
  const [download, setDownload] = useState<{action: DownloadAction; item: GalleryItem}>();
  const item = items[index];
  const motion = useMotion(initialIndex);
  const fading = useFading(motion, hasBars);
  const close = useLightbox(motion, galleryIdentifier, index, item.postId);
  useAppEvent(Events.CLOSE_GALLERY, close);
  useAndroidHardwareBackHandler(Screens.GALLERY, close);

  function turnTo(wanted: number) {
    const next = clamp(wanted, 0, items.length - 1);
    setZoom(motion, AT_REST);
    motion.position.set(withTiming(next, TIMING));
    setIndex(next);
    setHasTurned(true);
  }
  const turnBy = (step: number) => turnTo(index + step);
  const [openedAt] = useState(() => Date.now());
  const toggleBars = () => hasPassed(DOUBLE_TAP_MS, openedAt) && setHasBars((has) => !has);
  const viewer = useKeysAndWheel(motion, isPicture(item), turnBy);
  const gestures = useViewerGestures(motion, {
    index,
    count: items.length,
    isPicture: isPicture(item),
    turnTo,
    close,
    toggleBars,
  });

  function act(action: FooterAction | DownloadAction) {
    if (action === 'copying') {
      startDetached(copyPublicLink(serverUrl, item.id), 'Copying the link of a file');
    } else {
      setDownload({action, item});
    }
  }

  function renderPage(shown: GalleryItem, isCurrent: boolean) {
    if (isPicture(shown)) {
      return <ImagePage item={shown} isCurrent={isCurrent} hasBars={hasBars} motion={motion} />;
    }
    const page = {item: shown, rules, disabled: !isCurrent || Boolean(download), onDownload: act, toggleBars};
    return (
      <Animated.View style={[styles.page, fading.page]}>
        {shown.type === 'video' ? (
          <VideoPage {...page} isCurrent={isCurrent} startsAtOnce={!hasTurned} hasBars={hasBars} times={videoTimes} />
        ) : (
          <DocumentPage {...page} />
        )}
      </Animated.View>
    );
  }

  const barStyle = [styles.bar, fading.bars, !hasBars && styles.untouchable];
  return (
    <View ref={viewer} role='dialog' aria-label={item.name} style={styles.viewer} testID='gallery'>
      <Animated.View style={[styles.backdrop, fading.backdrop]} />
      <GestureDetector gesture={gestures}>
        <View collapsable={false} style={styles.page}>
          <Pager items={items} index={index} motion={motion} renderPage={renderPage} />
        </View>
      </GestureDetector>
      <Animated.View style={[barStyle, styles.top]} onFocus={() => setHasBars(true)}>
        <Header index={index} total={items.length} onTurn={turnBy} onClose={close} />
      </Animated.View>
      <Animated.View style={[barStyle, styles.bottom]} onFocus={() => setHasBars(true)}>
        <Footer
          item={item}
          actions={hideActions ? [] : actionsFor(serverUrl, item, rules)}
          disabled={Boolean(download)}
          onAction={act}
        />
      </Animated.View>
      {download && (
        <DownloadWithAction
          {...download}
          enableSecureFilePreview={rules.enableSecureFilePreview}
          galleryView
          onDone={() => setDownload(undefined)}
        />
      )}
    </View>
  );
}

function hasPassed(ms: number, since: number) {
  return Date.now() - since > ms;
}

function isPicture({type}: GalleryItem) {
  return type === 'image' || type === 'avatar';
}

function useFading({openness, pull}: Motion, hasBars: boolean) {
  const bars = useDerivedValue(() => withTiming(hasBars ? 1 : 0, TIMING));
  const left = (opacity: number, pulled: number, clearingPull: number) => {
    'worklet';
    return {opacity: opacity * Math.max(0, 1 - Math.abs(pulled) / clearingPull)};
  };
  return {
    backdrop: useAnimatedStyle(() => left(openness.get(), pull.get(), CLEARING_PULL.backdrop)),
    bars: useAnimatedStyle(() => left(openness.get() * bars.get(), pull.get(), CLEARING_PULL.bars)),
    page: useAnimatedStyle(() => ({opacity: openness.get()})),
  };
}

const styles = StyleSheet.create({
  viewer: {flex: 1},
  backdrop: {position: 'absolute', inset: 0, backgroundColor: '#000'},
  page: {flex: 1, overflow: 'hidden'},
  bar: {position: 'absolute', left: 0, right: 0},
  top: {top: 0},
  bottom: {bottom: 0},
  untouchable: {pointerEvents: 'none'},
});
