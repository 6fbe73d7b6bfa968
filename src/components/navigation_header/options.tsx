import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {NavigationButton, type NavigationButtonProps} from '@/components/header/navigation_button';
import type {Theme} from '@/constants/themes';
import type {ScreenOptions} from '@/platform/router';
import {typography} from '@/theme/typography';

const TITLE_FONT = typography('Heading', 300, 'SemiBold');
// Or a browser's screen reader would call the arrow by the name of the route that it leads to.
const PLAIN_BACK = {headerBackTitle: ''};

/** A pushed card. The caller adds `headerTitle`. */
export function getHeaderOptions(theme: Theme): ScreenOptions {
  return {
    ...solidHeader(theme),
    presentation: 'card',
    animation: 'default',
    headerTintColor: theme.sidebarHeaderTextColor,
    headerBackVisible: true,
  };
}

/** The first screen of a modal. The caller adds `headerTitle`. */
export function getModalHeaderOptions(theme: Theme, onClose: () => void, testID?: string): ScreenOptions {
  return {
    ...solidHeader(theme),
    presentation: 'modal',
    animation: 'slide_from_bottom',
    headerLeft: () => (
      <View style={styles.close}>
        <CloseButton onPress={onClose} testID={testID} />
      </View>
    ),
  };
}

export function getLoginFlowHeaderOptions(theme: Theme): ScreenOptions {
  return {...clearHeader(theme), headerTintColor: theme.centerChannelColor, headerBackVisible: true};
}

/** The first sign-in screen of a further server. */
export function getLoginModalHeaderOptions(theme: Theme, onClose?: () => void, testID?: string): ScreenOptions {
  return {
    ...clearHeader(theme),
    headerTitleStyle: TITLE_FONT,
    ...(onClose && {
      headerLeft: () => <CloseButton color={theme.centerChannelColor} onPress={onClose} testID={testID} />,
    }),
  };
}

function solidHeader(theme: Theme): ScreenOptions {
  return {
    headerShown: true,
    headerShadowVisible: false,
    ...PLAIN_BACK,
    headerStyle: {backgroundColor: theme.sidebarBg},
    headerTitleStyle: {...TITLE_FONT, color: theme.sidebarHeaderTextColor},
    contentStyle: {backgroundColor: theme.centerChannelBg},
  };
}

function clearHeader(theme: Theme): ScreenOptions {
  return {
    headerShown: true,
    headerTransparent: true,
    headerTitle: () => null,
    ...PLAIN_BACK,
    headerStyle: {backgroundColor: 'transparent'},
    contentStyle: {backgroundColor: theme.centerChannelBg},
  };
}

function CloseButton(props: Pick<NavigationButtonProps, 'onPress' | 'color' | 'testID'>) {
  const label = useIntl().formatMessage({id: 'channel_info.close', defaultMessage: 'Close'});
  return <NavigationButton iconName='close' iconSize={24} accessibilityLabel={label} {...props} />;
}

const styles = StyleSheet.create({close: {marginRight: 20}});
