/*
 * Shows the sources of an answer as a header with their number and a list that slides open below
 * it. A press on the header flips `isOpen`, which mounts the rows; their measured height then
 * becomes the target of the animation. Each row opens its link when pressed.
 */
import {useState} from 'react';
import {Text, View} from 'react-native';
import Animated, {useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {FormattedText} from '@/components/formatted_text';
import {useOpenLink} from '@/components/markdown/inline/link';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {VimbraIcon} from '@/components/vimbra_icon';
import {TOUCH_TARGET_SIZE} from '@/constants/agent';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {Annotation} from '@/types/agent';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {getUrlDomain} from '@/utils/url/parse';

import {FoldingHeader} from './folding_header';

/**
 * Shared by height and opacity, so that both end together.
 */
const SLIDE = {duration: 250};

/** The sources that an answer names, folded away until the user opens them. */
export function CitationsList({annotations}: {annotations: readonly Annotation[]}) {
  const styles = getStyles(useTheme());
  const [isOpen, setIsOpen] = useState(false);
  // The height is 0 until the rows have been laid out. At the first opening the window therefore
  // stays shut for a moment: if the rows then measure 150, the next render lets it slide from 0 to
  // 150. On closing, the target is 0 again, and the rows are unmounted at once while the window
  // still shrinks.
  const [height = 0, measure] = useMeasuredSize('height');
  const sliding = useAnimatedStyle(() => ({
    height: withTiming(isOpen ? height : 0, SLIDE),
    opacity: withTiming(isOpen ? 1 : 0, SLIDE),
  }));
  return (
    <View>
      <FoldingHeader isOpen={isOpen} onToggle={() => setIsOpen(!isOpen)} testID='citations.list.toggle'>
        <VimbraIcon name='link-variant' size={16} style={styles.icon} />
        <FormattedText
          id='agents.citations.title'
          defaultMessage='Sources ({count})'
          values={{count: annotations.length}}
          style={styles.label}
        />
        <VimbraIcon name={isOpen ? 'chevron-up' : 'chevron-down'} size={20} style={styles.icon} />
      </FoldingHeader>
      <Animated.View style={[styles.window, sliding]}>
        {isOpen && (
          <View onLayout={measure} style={styles.list}>
            {annotations.map((annotation, index) => (
              // Annotations may repeat, and they never change places.
              <AnnotationRow key={index} {...annotation} index={index} />
            ))}
          </View>
        )}
      </Animated.View>
    </View>
  );
}

/**
 * A source without a title shows its domain in both lines. The style hook is called inside the
 * JSX, so no early return may be put before it.
 */
function AnnotationRow({url, title, index}: Annotation & {index: number}) {
  const styles = getStyles(useTheme());
  const openLink = useOpenLink();
  const open = usePreventDoubleTap(() => openLink(url));
  const domain = getUrlDomain(url);
  return (
    <PressArea
      role='link'
      onPress={open}
      style={usePressableOpacityStyle(styles.item)}
      testID={`citations.list.item.${index}`}
    >
      <View style={styles.badge}>
        <VimbraIcon name='link-variant' size={14} style={styles.link} />
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={2} style={styles.title}>
          {title || domain}
        </Text>
        <Text numberOfLines={1} style={styles.domain}>
          {domain}
        </Text>
      </View>
      <VimbraIcon name='open-in-new' size={16} style={styles.icon} />
    </PressArea>
  );
}

/**
 * `list` is positioned absolutely so that it takes its full height even while `window` is 0 high.
 * In the normal flow its layout would depend on the very height that is being animated. `window`
 * cuts off what sticks out during the slide.
 */
const getStyles = makeStyleSheetFromTheme((theme) => ({
  icon: {color: dimmedColor(theme)},
  label: {...typography('Body', 100, 'SemiBold'), flex: 1, color: dimmedColor(theme)},
  window: {overflow: 'hidden'},
  list: {position: 'absolute', top: 0, left: 0, right: 0},
  item: {flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: TOUCH_TARGET_SIZE, paddingVertical: 6},
  badge: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    backgroundColor: changeOpacity(theme.linkColor, 0.08),
  },
  link: {color: theme.linkColor},
  texts: {flex: 1},
  title: {...typography('Body', 100, 'SemiBold'), color: theme.centerChannelColor},
  domain: {...typography('Body', 75), color: dimmedColor(theme)},
}));
