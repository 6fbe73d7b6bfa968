import {defineMessage, useIntl} from 'react-intl';
import {StyleSheet, Text, View, type ViewStyle} from 'react-native';
import {GestureDetector} from 'react-native-gesture-handler';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {useIsPageBesideHome} from '@/components/navigation_header/beside_home';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {HOME_TAB_SCREENS, Screens} from '@/constants/screens';
import {SNACK_BAR_CONFIG, type SnackBarConfig, type SnackBarMessageType} from '@/constants/snack_bar';
import type {Theme} from '@/constants/themes';
import {BOTTOM_TAB_HEIGHT, TABLET_SIDEBAR_WIDTH} from '@/constants/view';
import {usePageOnTop} from '@/managers/navigation/store';
import {openComposers, type SnackBarRequest} from '@/managers/snack_bar';
import {useAnnouncement} from '@/platform/announcer';
import {useIsTablet} from '@/platform/device';
import {dropSecondPress} from '@/platform/focus';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {getContrastingSimpleColor} from '@/utils/contrast';
import {getErrorMessage, hasWordsForUser} from '@/utils/errors';

import {isIconName} from '../vimbra_icon';
import {Toast} from './toast';
import {useShowing} from './use_showing';

const UNLISTED_KIND: SnackBarConfig = {
  message: defineMessage({id: 'snack.bar.default', defaultMessage: 'Error'}),
  iconName: 'alert-outline',
  hasAction: false,
};

const COMPOSER_ROOM = 100;
const CALL_HEADER_ROOM = 60;

export function SnackBar({onDismiss, ...request}: SnackBarRequest & {onDismiss: () => void}) {
  const intl = useIntl();
  const theme = useTheme();
  const place = usePlace();
  const isInPane = useIsPageBesideHome();
  const {animatedStyle, swipe, hide, untilLeft} = useShowing(onDismiss);

  function act() {
    dropSecondPress();
    hide(request.onAction);
  }

  const kind = SNACK_BAR_CONFIG[request.barType] ?? {...UNLISTED_KIND, type: request.type};
  const reason = hasWordsForUser(request.error) ? getErrorMessage(request.error, intl) : request.customMessage;
  const actionText =
    kind.hasAction &&
    request.onAction &&
    (request.actionText ?? intl.formatMessage({id: 'snack.bar.undo', defaultMessage: 'Undo'}));
  useAnnouncement(actionText);
  const backgroundColor = barColor(theme, kind.type);
  const textColor = {color: getContrastingSimpleColor(backgroundColor) || theme.centerChannelBg};
  return (
    <View style={[styles.strip, place]} {...(isInPane && IN_PANE)}>
      <GestureDetector gesture={swipe}>
        <View style={styles.bar} collapsable={false}>
          <Toast
            animatedStyle={animatedStyle}
            style={[styles.box, {backgroundColor}]}
            iconName={isIconName(kind.iconName) ? kind.iconName : undefined}
            message={reason || intl.formatMessage(kind.message, request.messageValues)}
            textStyle={textColor}
            testID='toast'
          >
            {actionText && (
              <TouchFeedback {...untilLeft} onPress={act} style={styles.action}>
                <Text style={[styles.actionText, textColor]}>{actionText}</Text>
              </TouchFeedback>
            )}
          </Toast>
        </View>
      </GestureDetector>
    </View>
  );
}

const LIFTED: ReadonlySet<string> = new Set([Screens.AGENT_CHAT, Screens.CHANNEL, Screens.GALLERY, Screens.THREAD]);

/**
 * The bar stands in the middle of the page in use, above its text field, its footer or the tabs. In a call it lies
 * below the header, where it never covers the buttons.
 */
function usePlace(): ViewStyle | undefined {
  const page = usePageOnTop() ?? '';
  const insets = useSafeAreaInsets();
  function above(screen: string) {
    const composer = [...openComposers].findLast(({location}) => location === screen);
    return Math.max(insets.bottom + COMPOSER_ROOM, composer?.top() ?? 0);
  }
  if (useIsTablet() && page === Screens.CHANNEL_LIST) {
    return {left: TABLET_SIDEBAR_WIDTH, bottom: above(Screens.CHANNEL) + BOTTOM_TAB_HEIGHT};
  }
  if (HOME_TAB_SCREENS.has(page)) {
    return {marginBottom: BOTTOM_TAB_HEIGHT};
  }
  if (page === Screens.CALL) {
    return {top: insets.top + CALL_HEADER_ROOM, bottom: 'auto'};
  }
  return LIFTED.has(page) ? {bottom: above(page)} : undefined;
}

/** With this attribute, `public/index.html` keeps the bar within the page that lies beside the home. */
const IN_PANE = {dataSet: {inPane: ''}};

function barColor(theme: Theme, type?: SnackBarMessageType) {
  if (type === 'success') {
    return theme.onlineIndicator;
  }
  return type === 'error' ? theme.errorTextColor : theme.centerChannelColor;
}

const styles = StyleSheet.create({
  strip: {position: 'absolute', bottom: '4%', left: 0, right: 0, alignItems: 'center', pointerEvents: 'box-none'},
  bar: {width: '96%', maxWidth: 560},
  box: {width: '100%', borderRadius: 9},
  action: {alignSelf: 'stretch', justifyContent: 'center', paddingHorizontal: 16, marginRight: -16},
  actionText: typography('Body', 100, 'SemiBold'),
});
