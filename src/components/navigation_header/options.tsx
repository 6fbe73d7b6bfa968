import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {NavigationButton, type NavigationButtonProps} from '@/components/header/navigation_button';
import type {Theme} from '@/constants/themes';
import {navigateBack} from '@/managers/navigation/navigate';
import type {ScreenOptions} from '@/platform/router';
import {typography} from '@/theme/typography';

const TITLE_FONT = typography('Heading', 300, 'SemiBold');

/** The header of a screen that opens as a card. The caller adds `headerTitle`. */
export function getHeaderOptions(theme: Theme): ScreenOptions {
  return {
    ...solidHeader(theme),
    presentation: 'card',
    animation: 'default',
    headerLeft: () => (
      <View style={styles.left}>
        <BackButton />
      </View>
    ),
  };
}

/** The header of a modal's first screen. The caller adds `headerTitle`. */
export function getModalHeaderOptions(theme: Theme, onClose: () => void, testID?: string): ScreenOptions {
  return {
    ...solidHeader(theme),
    presentation: 'modal',
    animation: 'slide_from_bottom',
    headerLeft: () => (
      <View style={styles.left}>
        <CloseButton onPress={onClose} testID={testID} />
      </View>
    ),
  };
}

export function getLoginFlowHeaderOptions(theme: Theme): ScreenOptions {
  return {...clearHeader(theme), headerLeft: () => <BackButton color={theme.centerChannelColor} />};
}

/** The header of the first sign-in screen when the user adds another server. */
export function getLoginModalHeaderOptions(theme: Theme, onClose: () => void, testID?: string): ScreenOptions {
  return {
    ...clearHeader(theme),
    headerTitleStyle: TITLE_FONT,
    headerLeft: () => <CloseButton color={theme.centerChannelColor} onPress={onClose} testID={testID} />,
  };
}

function solidHeader(theme: Theme): ScreenOptions {
  return {
    headerShown: true,
    headerShadowVisible: false,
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
    headerStyle: {backgroundColor: 'transparent'},
    contentStyle: {backgroundColor: theme.centerChannelBg},
  };
}

/** Replaces the router's own back button, whose label is English in every language. */
function BackButton({color}: Pick<NavigationButtonProps, 'color'>) {
  const label = useIntl().formatMessage({id: 'generic.back', defaultMessage: 'Back'});
  return (
    <NavigationButton
      iconName='arrow-left'
      iconSize={24}
      color={color}
      onPress={navigateBack}
      accessibilityLabel={label}
      testID='navigation.header.back'
    />
  );
}

function CloseButton(props: Pick<NavigationButtonProps, 'onPress' | 'color' | 'testID'>) {
  const label = useIntl().formatMessage({id: 'channel_info.close', defaultMessage: 'Close'});
  return <NavigationButton iconName='close' iconSize={24} accessibilityLabel={label} {...props} />;
}

const styles = StyleSheet.create({left: {marginRight: 20}});
